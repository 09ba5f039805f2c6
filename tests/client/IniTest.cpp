/*
 * Checks how INIParser reads, converts, saves and decodes ini text. The reading tests pass a
 * string through IniOf and query the parser it returns, while the tests of saving and of encodings
 * write a file into a temporary folder and open that. ReadValue returns its fallback for a key
 * that is absent or does not convert, so an expected value equal to the fallback mostly means that
 * the text was refused.
 */
#include "client/config/INIParser.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

INIParser IniOf(const std::string& text)
{
    INIParser ini;
    ini.OpenFromString(text);
    return ini;
}

TEST(Ini, ReadsOnlyHeadersAndKeyLinesAndTheFirstOfEach)
{
    // The key early comes before any section and is dropped, and a lone \r ends a line as \n does.
    // "x = 1 = 2" splits at its first equals sign, and the later x=3 loses to it. Neither "[A] ;
    // note" nor "[]" opens a section, so "; a = b" still lands in A. The second [A] is a repeat,
    // and its key late goes neither to A nor to B above it.
    const INIParser ini = IniOf("early=1\n [A] \r x = 1 = 2\r\nk=\n=5\n[A] ; note\n[A] ;x=1\n[]\n; a = b\nx=3\n"
                                "[ B ]\nm=1\n[A]\nlate=1");
    for (const auto& [key, value] : std::map<std::string, std::string>{{"x", "1 = 2"},
                                                                       {"k", ""},
                                                                       {"[A] ;x", "1"},
                                                                       {"; a", "b"},
                                                                       {"X", "-"},
                                                                       {"", "-"},
                                                                       {"early", "-"},
                                                                       {"late", "-"}})
        EXPECT_EQ(ini.ReadValue("A", key, "-"), value) << key;
    // Blanks inside the brackets belong to the section's name, so " B " exists and "B" does not.
    EXPECT_TRUE(ini.IsKeyExists(" B ", "m"));
    EXPECT_FALSE(ini.IsKeyExists(" B ", "late"));
    EXPECT_FALSE(ini.IsSectionExists("B"));
}

TEST(Ini, BlanksOfInputMethodsAreTrimmedToo)
{
    // The wide and the no-break blanks around the header, the key and the value go. The one
    // between the two characters of the name stays, and so does the stray byte \x80 at its end.
    const INIParser ini = IniOf("\u3000[A]\u3000\n\u00A0apk_ver\u2003=\u3000\u202F0.1 \u3000\r\nname=厨\u3000房\x80\n");
    EXPECT_EQ(ini.ReadValue("A", "apk_ver", ""), "0.1");
    EXPECT_EQ(ini.ReadValue("A", "name", ""), "厨\u3000房\x80") << "inside, and beside a byte that is no UTF-8";
}

TEST(Ini, TypedReadsFallBackOnWhatDoesNotConvert)
{
    // The type of the fallback selects the conversion, so the same text can be read as a number, a
    // flag, bytes or a date.
    const auto read = [](const std::string& text, auto fallback)
    { return IniOf("[A]\nk=" + text).ReadValue("A", "k", fallback); };

    // A sign may trail, and parentheses negate, but "-7-" has two signs and "(7" lacks its end. An
    // exponent may yield a whole number, as 1.5e2 gives 150, whereas 7.5 is refused and not
    // rounded. 2147483648 is one above the range of int and falls back.
    for (const auto& [text, value] : std::map<std::string, int>{{"1,000", 1000},
                                                                {"+7", 7},
                                                                {"7-", -7},
                                                                {"(7)", -7},
                                                                {"¤7.00", 7},
                                                                {"1.5e2", 150},
                                                                {"-0", 0},
                                                                {"7.5", 99},
                                                                {"0x10", 99},
                                                                {"", 99},
                                                                {"-7-", 99},
                                                                {"(7", 99},
                                                                {"1e999999999", 99},
                                                                {"2147483648", 99},
                                                                {"-2147483648", INT32_MIN}})
        EXPECT_EQ(read(text, 99), value) << text;
    EXPECT_EQ(read("18446744073709551615", uint64_t{1}), UINT64_MAX);
    EXPECT_EQ(read("-5", uint64_t{1}), 1u);
    EXPECT_EQ(read("-1,234.5e-1", 0.0), -123.45);
    EXPECT_TRUE(read("2", false));
    EXPECT_FALSE(read("-0", true));
    EXPECT_FALSE(read("true", false));
    // Two hex digits make a byte: 0a is 10, Ff is 255, and the odd 3 at the end is dropped.
    EXPECT_EQ(read("0aFf3", INIParser::Bytes{1}), (INIParser::Bytes{10, 255}));
    EXPECT_EQ(read("0g", INIParser::Bytes{1}), INIParser::Bytes{1});

    using namespace std::chrono;
    const INIParser::DateTime never;
    EXPECT_EQ(read("2024-02-29T01:02", never), local_days(2024y / 2 / 29) + 62min);
    // A time without a date falls on the first day of year 1; one hour and five seconds are 3605
    // s.
    EXPECT_EQ(read("01 : 00 : 05", never), local_days(1y / 1 / 1) + 3605s);
    EXPECT_EQ(read("02/30/2024", never), never);
    // The two fallbacks differ by a second, so the reads can only agree if both texts convert:
    // 12:00 at +02:00 is 10:00 UTC.
    EXPECT_EQ(read("05/06/2024 12:00 +02:00", never), read("05/06/2024 10:00Z", never + 1s));
}

TEST(Ini, ASaveKeepsTheCommentsAndTheOrderOfTheFile)
{
    using namespace std::chrono;
    const std::string original = "[A]\n  k = 1  \n; x\n";
    // Deleting a key that is absent leaves the file byte for byte, even the blanks around "k = 1".
    // A real change trims the lines it keeps, puts a new key at the end of its section, and keeps
    // the comment even when its section is deleted.
    const std::pair<void (*)(INIParser&), std::string> cases[] = {
        {[](INIParser& ini) { ini.KeyDelete("A", "none"); }, original},
        {[](INIParser& ini) { ini.WriteValue("A", "k", 9); }, "[A]\nk=9\n; x\n"},
        {[](INIParser& ini) { ini.WriteValue("A", "n", true); }, "[A]\nk = 1\n; x\nn=1\n\n"},
        {[](INIParser& ini) { ini.KeyDelete("A", "k"); }, "[A]\n; x\n"},
        {[](INIParser& ini) { ini.SectionDelete("A"); }, "; x\n"},
        {[](INIParser& ini)
         {
             // The new section follows a blank line and keeps its keys in the order of writing, z
             // before b. Bytes are written as lowercase hex, and 3723 s become 01:02:03.
             ini.WriteValue("C", "z", 0.1);
             ini.WriteValue("C", "b", INIParser::Bytes{10, 255});
             ini.WriteValue("C", "t", local_days(2024y / 2 / 9) + 3723s);
         },
         "[A]\nk = 1\n; x\n\n[C]\nz=0.1\nb=0aff\nt=02/09/2024 01:02:03\n"}};

    const TemporaryFolder folder;
    for (const auto& [change, expected] : cases)
    {
        Files::Write(folder / "a.ini", original);
        INIParser ini;
        ini.Open(folder / "a.ini");
        change(ini);
        ini.Close();
        EXPECT_EQ(Files::Read(folder / "a.ini"), expected);
    }
}

TEST(Ini, AByteOrderMarkTellsTheEncodingOfAFile)
{
    // Splits each unit into its bytes. For the 16-bit unit FEFF, little endian shifts by 0 and
    // then 8 and gives FF FE, while big endian shifts by 8 and then 0 and gives FE FF.
    const auto encode = [](auto units, bool isBigEndian)
    {
        std::string bytes;
        for (const auto unit : units)
            for (size_t i = 0; i < sizeof unit; ++i)
                bytes += static_cast<char>(unit >> 8 * (isBigEndian ? sizeof unit - 1 - i : i));
        return bytes;
    };
    const std::u16string utf16 = u"\uFEFF[A]\nk=é厨🍅";
    const std::u32string utf32 = U"\uFEFF[A]\nk=é厨🍅";

    const TemporaryFolder folder;
    // The mark of little-endian UTF-32 begins with the same two bytes as that of UTF-16, so a
    // reader has to rule out the longer one first. The tomato needs a surrogate pair in UTF-16,
    // which must come back as one character.
    for (const std::string& bytes : {std::string("\uFEFF[A]\nk=é厨🍅"), encode(utf16, false), encode(utf16, true),
                                     encode(utf32, false), encode(utf32, true)})
    {
        Files::Write(folder / "a.ini", bytes);
        INIParser ini;
        ini.Open(folder / "a.ini");
        EXPECT_EQ(ini.ReadValue("A", "k", ""), "é厨🍅");
    }
}

} // namespace
} // namespace brigade
