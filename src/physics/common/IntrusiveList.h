/*
 * Chains elements through their own links and keeps both ends and the count in step, so that
 * adding and removing take constant time. An element can be in only one list at a time through
 * these links, and must stay alive and in place while it is there.
 */
#pragma once

namespace brigade::physics
{

/// An intrusive doubly linked list: the links are the elements' fields Previous and Next. It owns and allocates
/// nothing.
template <typename T>
class IntrusiveList
{
public:
    class Iterator
    {
    public:
        explicit Iterator(T* element) : mElement(element) {}
        T& operator*() const { return *mElement; }
        Iterator& operator++()
        {
            // Reads the link of the current element. Remove clears that link, so a loop that
            // removes its current element ends there.
            mElement = mElement->Next;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        T* mElement;
    };

    T* First() const { return mFirst; }
    int Count() const { return mCount; }
    Iterator begin() const { return Iterator(mFirst); }
    Iterator end() const { return Iterator(nullptr); }

    // In an empty list the element becomes the last one too; otherwise the old first one points
    // back to it.
    void PushFront(T& element)
    {
        element.Previous = nullptr;
        element.Next = mFirst;
        (mFirst ? mFirst->Previous : mLast) = &element;
        mFirst = &element;
        ++mCount;
    }
    void PushBack(T& element)
    {
        element.Previous = mLast;
        element.Next = nullptr;
        (mLast ? mLast->Next : mFirst) = &element;
        mLast = &element;
        ++mCount;
    }
    // The element must be in this list: a missing neighbour is taken to mean an end, so null links
    // move both mFirst and mLast.
    void Remove(T& element)
    {
        (element.Previous ? element.Previous->Next : mFirst) = element.Next;
        (element.Next ? element.Next->Previous : mLast) = element.Previous;
        element.Previous = element.Next = nullptr;
        --mCount;
    }

private:
    T* mFirst = nullptr;
    T* mLast = nullptr;
    int mCount = 0;
};

} // namespace brigade::physics
