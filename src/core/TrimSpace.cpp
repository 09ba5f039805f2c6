/*
 * Strips blanks from both ends of a text by comparing whole UTF-8 sequences, and returns a view
 * into the caller's characters.
 */
#include "core/TrimSpace.h"

#include <iterator>

namespace brigade
{

std::string_view TrimSpace(std::string_view text)
{
    // Editors and input methods leave wider and unbreakable blanks, too.
    constexpr std::string_view Blanks[] = {" ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\u0085",
                                           "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                           "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A", "\u2028",
                                           "\u2029", "\u202F", "\u205F", "\u3000"};
    for (auto blank = std::begin(Blanks); blank != std::end(Blanks);)
    {
        const size_t before = text.size();
        if (text.starts_with(*blank))
            text.remove_prefix(blank->size());
        if (text.ends_with(*blank))
            text.remove_suffix(blank->size());
        // Any removal starts the list over, since another blank may now be outermost: "\t x" loses
        // the tab, then needs " " tried again. The loop ends after a full pass that removes
        // nothing.
        blank = text.size() == before ? blank + 1 : std::begin(Blanks);
    }
    return text;
}

} // namespace brigade
