#pragma once

#include <span>

namespace brigade
{

/// A repeated integer field of a row, as a span.
template <class RepeatedField>
std::span<const int> IdList(const RepeatedField& field)
{
    return {field.data(), static_cast<size_t>(field.size())};
}

} // namespace brigade
