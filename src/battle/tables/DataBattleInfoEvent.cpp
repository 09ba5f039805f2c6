/*
 * Turns the three texts of a stage's event row into forced times, pause slots and numbered groups
 * of event kinds. The constructor does all the parsing, so an object that exists is complete, and
 * a text it refuses ends in an exception. Times and slots are plain lists that are split and
 * converted. Groups go through a scanner that tries each kind's pattern at successive positions of
 * an entry and collects the matches. The object keeps a reference to its row, which must outlive
 * it.
 */
#include "battle/tables/DataBattleInfoEvent.h"

#include "battle/tables/CellText.h"
#include "battle/tables/RowWrappers.h"

#include <algorithm>
#include <string>

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// Matches the kinds of event from left to right. Written by hand, since a regular expression for these nested lists
/// backtracks exponentially on a damaged cell.
class EventScanner
{
public:
    explicit EventScanner(std::string_view text) : mRest(text) {}

    std::string_view Rest() const { return mRest; }

    /// "0:(area[point:prop,point:prop],area[...])"
    bool FixPos(EventPosStruct& kind)
    {
        kind.propPosType = PropPosType::FixPos;
        // The && chain stops at the first mismatch and undoes nothing: the text read so far stays
        // consumed and the kind stays partly filled. A failed attempt must therefore be thrown
        // away with its scanner.
        return Take("0:(") && List(")", [&] { return Area(kind); });
    }

    /// "1:points:(prop,prop)"
    bool RandomPos(EventPosStruct& kind)
    {
        kind.propPosType = PropPosType::RandomPos;
        return Take("1:") && Unsigned(kind.posCount) && Props(kind);
    }

    /// "2:(area,area):areas:points:(prop,prop)"
    bool FixArea(EventPosStruct& kind)
    {
        kind.propPosType = PropPosType::FixArea;
        return Take("2:(") && List(")", [&] { return Unsigned(kind.areaIds.emplace_back()); }) && Take(":") &&
               Unsigned(kind.areaCount) && Take(":") && Unsigned(kind.posCount) && Props(kind);
    }

    bool Signed(int& value) { return Number(value, mRest.starts_with('-') ? 1 : 0); }

private:
    bool Unsigned(int& value) { return Number(value, 0); }

    bool Number(int& value, size_t firstDigit)
    {
        // When digits run to the end of the text the search gives npos, which min turns into the
        // length. A lone "-" gives end 1, equal to firstDigit, and is no number.
        const size_t end = std::min(mRest.find_first_not_of("0123456789", firstDigit), mRest.size());
        if (end == firstDigit)
            return false;
        // A run of digits too large for an int throws here instead of returning false, so it
        // refuses the whole row and not just this match.
        value = CellText(mRest.substr(0, end)).Int();
        mRest.remove_prefix(end);
        return true;
    }

    bool Take(std::string_view literal)
    {
        if (!mRest.starts_with(literal))
            return false;
        mRest.remove_prefix(literal.size());
        return true;
    }

    /// One or more items, each with an optional comma, up to the closing bracket.
    template <class Item>
    bool List(std::string_view close, const Item& item)
    {
        // The item comes before the test for the bracket, so "()" does not match. As the comma is
        // optional, "(3,4,)" reads the same as "(3,4)".
        do
        {
            if (!item())
                return false;
            Take(",");
        } while (!Take(close));
        return true;
    }

    bool Props(EventPosStruct& kind)
    {
        return Take(":(") && List(")", [&] { return Signed(kind.props.emplace_back()); });
    }

    bool Area(EventPosStruct& kind)
    {
        int area = 0;
        int point = 0;
        // The area and point must be read before the map is indexed with them; the left-to-right
        // order of && ensures it. An area named twice adds its points to the same inner map.
        return Unsigned(area) && Take("[") &&
               List("]", [&] { return Unsigned(point) && Take(":") && Signed(kind.fixPosConfig[area][point]); });
    }

    std::string_view mRest;
};

/// Each pattern is searched over the whole entry, so one can match inside another: "-1:2:(3,4):2:1:(5)" is a
/// fixed-area kind and also the random-position kind "1:2:(3,4)". Other clients draw among both.
std::vector<EventPosStruct> ReadEventKinds(std::string_view entry)
{
    std::vector<EventPosStruct> kinds;
    // Kinds are ordered by pattern first and by position second. The entry above gives RandomPos
    // with 2 points and props 3 and 4, then FixArea with areas 3 and 4, 2 areas, 1 point and prop
    // 5.
    for (const auto pattern : {&EventScanner::FixPos, &EventScanner::RandomPos, &EventScanner::FixArea})
    {
        for (std::string_view rest = entry; !rest.empty();)
        {
            EventScanner scanner(rest);
            EventPosStruct kind;
            const bool matched = (scanner.*pattern)(kind);
            if (matched)
                kinds.push_back(std::move(kind));
            // After a match the search goes on behind it, so matches of one pattern never overlap.
            // Otherwise it moves one character, which also skips the leading event number.
            rest = matched ? scanner.Rest() : rest.substr(1);
        }
    }
    // May be empty: an entry with a number but no matching kind is still a valid group.
    return kinds;
}

std::string WithoutCharacters(std::string_view text, std::string_view characters)
{
    std::string result(text);
    std::erase_if(result, [&](char one) { return characters.find(one) != std::string_view::npos; });
    return result;
}

} // namespace

DataBattleInfoEvent::DataBattleInfoEvent(const RES::PB_BattleInfoEvent& row) : mRow(row)
{
    // An empty text gives no times, but a trailing ';' leaves an empty piece that Int refuses.
    for (const CellText time : CellText(row.prop_fix_time()).Split(';'))
        mFixTimes.push_back(time.Int());

    // The slots are views into this string, so it needs a name that lives through the loop.
    // "(1000,2000);(5000,6000)" becomes 1000, 2000, 5000, 6000.
    const std::string slots = WithoutCharacters(row.prop_stop_time_slot(), "()");
    for (const CellText slot : CellText(slots).Split(';'))
    {
        mStopSlots.push_back(slot.Field(',', 0).Int());
        mStopSlots.push_back(slot.Field(',', 1).Int());
    }

    // The scanner compares literals exactly, so blanks inside an entry would break a match.
    const std::string groups = WithoutCharacters(row.prop_config(), " \n");
    for (const CellText group : CellText(groups).SplitNonEmpty(';'))
    {
        const std::string_view entry = group.Trimmed().Text();
        int number = 0;
        // This scanner only reads the leading number; ReadEventKinds starts again from the whole
        // entry.
        if (!EventScanner(entry).Signed(number) || !mGroups.Add(number, ReadEventKinds(entry)))
            group.Fail();
    }
}

const DataBattleInfoEvent* DataBattleInfoEvent::GetDataEventByBattleInfoId(int battleInfoId)
{
    return RowWrappers<DataBattleInfoEvent, RES::PB_BattleInfoEvent>::Find(battleInfoId);
}

} // namespace brigade
