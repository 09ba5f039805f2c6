#pragma once

#include <cstddef>
#include <utility>

namespace brigade
{

/// A stable sort for short lists. Unlike the standard ones it allocates nothing and orders ties alike everywhere.
template <class List, class Less>
void InsertionSort(List&& list, Less less)
{
    for (size_t next = 1; next < list.size(); ++next)
    {
        auto value = std::move(list[next]);
        size_t place = next;
        for (; place > 0 && less(value, list[place - 1]); --place)
            list[place] = std::move(list[place - 1]);
        list[place] = std::move(value);
    }
}

} // namespace brigade
