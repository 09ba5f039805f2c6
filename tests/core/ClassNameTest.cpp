/*
 * Checks that ClassName reduces a type to its last name alone: namespaces, enclosing classes, the
 * function around a local class and template arguments all drop away, even for a class nested in a
 * template.
 */
#include "core/ClassName.h"

#include <gtest/gtest.h>
#include <ios>

namespace brigade
{
namespace
{

template <class Cause>
struct Burnt : std::exception
{
    struct Twice : std::exception
    {
    };
};

TEST(ClassName, HasNeitherScopeNorTemplateArguments)
{
    struct Local
    {
    };
    EXPECT_EQ(ClassName(typeid(std::out_of_range)), "out_of_range");
    EXPECT_EQ(ClassName(typeid(std::ios_base::failure)), "failure") << "its name has an ABI tag";
    EXPECT_EQ(ClassName(typeid(Burnt<std::out_of_range>)), "Burnt");
    EXPECT_EQ(ClassName(typeid(Burnt<std::string>::Twice)), "Twice");
    EXPECT_EQ(ClassName(typeid(Local)), "Local");
}

} // namespace
} // namespace brigade
