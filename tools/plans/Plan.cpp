/*
 * Fills a Plan from its notation, one line at a time. Plan::Read splits the text, ReadLine tells
 * by the first word what a line holds, and the smaller readers take words from one shared stream,
 * so each must stop where the next begins. They throw std::invalid_argument with the bare reason,
 * and Read adds the line. Lines read before a failure stay in the plan.
 */
#include "plans/Plan.h"

#include <algorithm>
#include <cctype>
#include <sstream>
#include <stdexcept>

namespace brigade
{

namespace
{

template <class T>
T Next(std::istream& words)
{
    T value{};
    if (!(words >> value))
        throw std::invalid_argument("something is missing");
    return value;
}

/// "3,-1"
Cell ReadCell(std::istream& words)
{
    // Only the comma must follow at once, as get() skips no blanks: "3, -1" is read but "3 ,-1" is
    // not.
    const int x = Next<int>(words);
    if (words.get() != ',')
        throw std::invalid_argument("a comma is missing");
    return {x, Next<int>(words)};
}

std::vector<Cell> ReadCells(std::istream& words)
{
    // The first cell is compulsory, so a path has at least one offset and StopsOf can take the
    // last.
    std::vector<Cell> cells{ReadCell(words)};
    // Looks ahead without consuming: "1,0 2,0 on b" gives two cells and leaves "on" to ReadSymbol.
    while (std::isdigit((words >> std::ws).peek()) || words.peek() == '-')
        cells.push_back(ReadCell(words));
    return cells;
}

/// The text up to the brace that closes the one just read.
std::string ReadFields(std::istream& words)
{
    std::string fields;
    // Starts at 1 for the brace that the caller consumed. In "a { b } }" the depth goes 2, 1, 0,
    // and the last brace is dropped.
    int depth = 1;
    for (char c = 0; words.get(c); fields += c)
        if ((depth += (c == '{') - (c == '}')) == 0)
            return fields;
    throw std::invalid_argument("a brace is not closed");
}

Plan::Symbol ReadSymbol(std::istream& words)
{
    const std::map<std::string, int> angles{{"north", 0}, {"east", 90}, {"south", 180}, {"west", 270}};

    Plan::Symbol symbol;
    symbol.kind = Next<std::string>(words);
    for (std::string word; words >> word;)
    {
        // Words come in any order. A repeated angle, id or carrier replaces the earlier one, while
        // runs add up in their order.
        if (angles.contains(word))
            symbol.angle = angles.at(word);
        else if (word == "id")
            symbol.idPrefix = Next<std::string>(words);
        else if (word == "on")
            symbol.carrier = Next<std::string>(words);
        else if (word == "path" || word == "curve")
            symbol.paths.push_back({.offsets = ReadCells(words), .isCurve = word == "curve"});
        else if (word == "turn")
            symbol.paths.push_back({.offsets = {Cell()}, .turn = Next<int>(words)});
        else if (word == "{")
            symbol.fields = ReadFields(words);
        else if (word == "mover" && Next<char>(words) == '{')
            symbol.moverFields = ReadFields(words);
        else
            throw std::invalid_argument("unknown word " + word);
    }
    return symbol;
}

void ReadLine(Plan& plan, std::string line)
{
    std::istringstream words(line);
    std::string first;
    if (!(words >> first) || first.starts_with("//"))
        return;

    // Braced initialisers are evaluated from left to right, so the number is taken before the
    // corners.
    if (first == "work" || first == "events")
        plan.areas.push_back({first, Next<int>(words), {ReadCell(words), ReadCell(words)}});
    else if (first == "slime" || first == "bare")
        plan.areas.push_back({first, 0, {ReadCell(words), ReadCell(words)}});
    else if (first == "look")
    {
        // Read in a statement of its own, because an assignment evaluates its right side first and
        // would take the character for the path.
        const char character = Next<char>(words);
        plan.looks[character] = Next<std::string>(words);
    }
    else if (first.size() == 2 && first[1] == ':')
        plan.legend[first[0]] = ReadSymbol(words);
    else
    {
        // Blanks only space out the drawing: "# . #" becomes "#.#", so a character's index is its
        // column.
        std::erase_if(line, [](unsigned char character) { return std::isspace(character); });
        if (!plan.rows.empty() && line.size() != plan.rows.front().size())
            throw std::invalid_argument("the rows differ in length");
        plan.rows.push_back(line);
    }
}

} // namespace

void Plan::Read(std::string_view text)
{
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);)
    {
        try
        {
            ReadLine(*this, line);
        }
        catch (const std::invalid_argument& error)
        {
            throw std::invalid_argument(std::string(error.what()) + ": " + line);
        }
    }
}

} // namespace brigade
