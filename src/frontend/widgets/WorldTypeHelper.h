#pragma once

#include <string>
#include <vector>

namespace brigade
{

/// Reveals a rich text a character at a time, with its tags balanced.
class WorldTypeHelper
{
public:
    /// The visible characters, in UTF-16 units: one above U+FFFF counts two.
    static inline int RawLength = 0;

    static void Init(std::string word);

    /// The first `n` visible characters, and the tags that close what is open there.
    static std::string GetWord(int n);

private:
    enum class WordType
    {
        Txt,
        RichStart,
        RichEnd
    };

    struct WordNode
    {
        std::string Word;
        WordType Type;
    };

    static inline std::string sAllWord;
    static inline std::vector<WordNode> sWords;
};

} // namespace brigade
