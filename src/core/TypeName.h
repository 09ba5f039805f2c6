#pragma once

#include <string_view>

namespace brigade
{

/// The short name of a class, without its namespace.
template <class T>
constexpr std::string_view TypeName()
{
    // Ends in "[T = brigade::Name]" or "[with T = brigade::Name; ...]".
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    if (const auto scope = text.substr(0, text.find('<')).rfind("::"); scope != text.npos)
        text.remove_prefix(scope + 2);
    return text;
}

/// The name of a function or field, with its class: "PotView::OnState".
template <auto Member>
constexpr std::string_view MemberName()
{
    // Has "Member = &brigade::PotView::OnState" somewhere, perhaps in parentheses.
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("Member = ") + 9);
    text = text.substr(0, text.find_first_of(";]"));
    if (text.ends_with(')'))
        text.remove_suffix(1);
    text.remove_prefix(text.find_first_not_of("(& "));
    if (text.starts_with("brigade::"))
        text.remove_prefix(9);
    return text;
}

} // namespace brigade
