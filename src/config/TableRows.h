#pragma once

#include "config/KeyIndex.h"

#include <cstddef>
#include <iterator>
#include <vector>

namespace google::protobuf
{
class Message;
} // namespace google::protobuf

namespace brigade
{

/// What a table holds, whatever the type of its rows.
struct RowIndex
{
    std::vector<google::protobuf::Message*> inOrder; ///< as they stand in the table's file
    KeyIndex<google::protobuf::Message> byNumber;    ///< for tables with such keys
};

/// The rows of a table, in the order of its file: `for (const RES::PB_Robot& robot : rows)`.
template <class Row>
class TableRows
{
    using Pointers = std::vector<google::protobuf::Message*>;

public:
    class Iterator
    {
    public:
        using iterator_category = std::forward_iterator_tag;
        using difference_type = std::ptrdiff_t;
        using value_type = Row;
        using pointer = const Row*;
        using reference = const Row&;

        Iterator() = default;
        explicit Iterator(Pointers::const_iterator position) : mPosition(position) {}

        const Row& operator*() const { return static_cast<const Row&>(**mPosition); }
        Iterator& operator++()
        {
            ++mPosition;
            return *this;
        }
        Iterator operator++(int) { return Iterator(mPosition++); }
        bool operator==(const Iterator&) const = default;

    private:
        Pointers::const_iterator mPosition;
    };

    explicit TableRows(const RowIndex& rows) : mRows(&rows) {}

    Iterator begin() const { return Iterator(mRows->inOrder.begin()); }
    Iterator end() const { return Iterator(mRows->inOrder.end()); }
    size_t size() const { return mRows->inOrder.size(); }
    const Row& operator[](size_t index) const { return static_cast<const Row&>(*mRows->inOrder[index]); }

    /// The row of a number, or null. For whoever can do without it: nothing is logged.
    const Row* Find(int key) const { return static_cast<const Row*>(mRows->byNumber.Find(key)); }

private:
    const RowIndex* mRows;
};

} // namespace brigade
