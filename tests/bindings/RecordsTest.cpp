/*
 * Checks how protobuf rows look to Lua: their fields, links and enumerations, what may be written,
 * and how long a row or a part of it lives. The fixture packs three small tables, binds everything
 * and puts a Menu into the global menu, through which the snippets reach row 1 of the formulas.
 * The tables are opened before the first snippet, since Dish looks the row up in DataManager at
 * each call.
 */
#include "bindings/Records.h"
#include "bindings/Bindings.h"
#include "config/DataManager.h"
#include "framework/ui/ShortName.h"
#include "platform/script/ScriptError.h"
#include "platform/script/ScriptType.h"
#include "support/CapturedLog.h"
#include "support/PackedTables.h"

#include "chef.pb.h"
#include "common.pb.h"
#include "element.pb.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

/// A cook book of the battle, as scripts see it.
struct Menu
{
    const RES::PB_Formula* Dish() const { return DataManager::Instance()->Get<RES::PB_Formula>(1); }
    const RES::PB_Formula* Nothing() const { return nullptr; }
    int Price(const RES::PB_Formula& dish) const { return dish.order_base_price(); }
};

class RecordBindings : public testing::Test
{
protected:
    RecordBindings()
    {
        // Row 4 is what formula_group_id 4 of the formula refers to; scripts reach it as
        // dish.formula_group.
        tables.AddTable("formulagroup", "items { id: 4 formula_group: FORMULA_GROUP_PIZZA }");
        tables.AddTable("formula",
                        R"(items { id_key: 1 element_ids: [5, 7] element_ids_string: "5,7" formula_group_id: 4
                                              order_base_price: 30 })");
        tables.AddTable("elements", "items { id: 5 }");
        tables.Open();

        BindAll(scripts);
        ScriptType<Menu>(scripts, "Menu")
            .Constructor<Menu()>()
            .Property<&Menu::Dish>("dish")
            .Property<&Menu::Nothing>("nothing")
            .Methods<&Menu::Price>();
        scripts.Run("menu = Menu()", "test");
    }

    void Run(const std::string& text) { scripts.Run(text, "test"); }

    CapturedLog log;
    PackedTables tables;
    ScriptMachine scripts;
};

TEST_F(RecordBindings, ScriptsReadFieldsByTheirNames)
{
    // order_icon is not set in the row and reads as 0, whereas an unknown name reads as nil. Lists
    // count from 1, so element 2 is 7. A clone is another object under == but the same under
    // Equals. nil is tried apart because ipairs would stop at it.
    Run(R"(
        local dish = menu.dish
        assert(dish.id_key == 1 and dish.element_ids_string == '5,7' and dish.order_icon == 0)
        assert(#dish.element_ids == 2 and dish.element_ids[2] == 7)
        assert(dish.formula_group.formula_group == FormulaGroup.Pizza)
        assert(dish.no_such_field == nil and menu.nothing == nil)
        assert(dish == menu.dish and menu:Price(dish) == 30)
        assert(dish:Clone() ~= dish and dish:Clone():Equals(dish))
        for _, other in ipairs {PB_Formula(), dish.formula_group, menu, 1} do assert(not dish:Equals(other)) end
        assert(not dish:Equals(nil))
    )");
}

TEST_F(RecordBindings, EnumerationsOfTheSchemasGoByTheirShortNames)
{
    const auto& pool = *google::protobuf::DescriptorPool::generated_pool();
    int known = 0;
    for (const char* const file : {"keywords.proto", "keywords_client.proto"})
        for (int i = 0; i < pool.FindFileByName(file)->enum_type_count(); ++i)
        {
            const auto& enumeration = *pool.FindFileByName(file)->enum_type(i);
            const auto constants = scripts.Global<std::map<std::string, int>>(enumeration.name());
            // An enumeration without constants in Lua is passed over, so the count of at least 20
            // at the end keeps the test from succeeding with nothing compared.
            known += !constants.empty();
            for (int v = 0; v < enumeration.value_count() && !constants.empty(); ++v)
            {
                const auto found = constants.find(ShortName(*enumeration.value(v)));
                EXPECT_TRUE(found != constants.end() && found->second == enumeration.value(v)->number())
                    << enumeration.value(v)->full_name();
            }
        }
    EXPECT_GE(known, 20);
}

TEST_F(RecordBindings, ScriptsWriteTheRecordsThatAreGivenForIt)
{
    Run("menu.dish.order_base_price = 40");
    // A new Menu fetches the row from DataManager again, so 40 here means that the script wrote to
    // the shared row and not to a copy.
    EXPECT_EQ(Menu().Dish()->order_base_price(), 40) << "everybody sees the change";
    Run(R"(
        menu.dish.formula_group = nil
        assert(menu.dish.formula_group == nil)

        local hero = PB_HeroProp()
        hero.SkillId = 3
        hero.isDefault = true
        assert(hero.SkillId == 3 and hero.isDefault)
    )");
    scripts.SetGlobal("element", *DataManager::Instance()->Get<RES::PB_Element>(5));
    EXPECT_THROW(Run("menu.dish.element_ids = {1}"), ScriptError) << "a list";
    EXPECT_THROW(Run("menu.dish.order_base_price = 'much'"), ScriptError);
    EXPECT_THROW(Run("menu.dish.formula_group = element"), ScriptError) << "a record of another kind";
    EXPECT_THROW(Run("element.base_price = 1"), ScriptError) << "a record that is not given for writing";
    EXPECT_THROW(Run("menu:Price(element)"), ScriptError);
}

TEST_F(RecordBindings, ARowOutlivesItsTableInTheHandsOfAScript)
{
    Run("dish = menu.dish; group = dish.formula_group");
    // The script still holds dish and group when the tables are dropped. The next lookup yields a
    // new row with the price 30, and the old one must stay readable together with its group.
    DataManager::Instance()->Clear();
    EXPECT_EQ(Menu().Dish()->order_base_price(), 30);
    Run(R"(
        assert(dish.element_ids_string == '5,7' and group.id == 4)
        assert(dish ~= menu.dish, 'the table has been read anew')
    )");
}

TEST_F(RecordBindings, APartOutlivesItsRemovalFromTheRecord)
{
    RES::PB_HeroProp row;
    row.mutable_convert_asset()->set_asset_id(5);
    scripts.SetGlobal("row", row);
    // Once hero is nil and collected, asset alone is left of the clone and must still read 5.
    // Merging a record into itself must likewise keep its part. The raw literal leaves \n for Lua
    // to turn into a line break.
    Run(R"(
        local hero = row:Clone()
        local asset = hero.convert_asset
        hero.convert_asset = nil
        assert(hero.convert_asset == nil)
        hero = nil
        collectgarbage()
        assert(asset.asset_id == 5 and asset:ToString() == 'asset_id: 5\n')

        row:MergeFrom(row)
        assert(row.convert_asset.asset_id == 5)
    )");
}

} // namespace
} // namespace brigade
