#pragma once

#include <algorithm>
#include <unordered_map>
#include <utility>
#include <vector>

namespace brigade
{

/// Lists of listeners by key, which may change during iteration. A listener removed meanwhile is never called again,
/// but is only marked until the next purge.
template <class Listener>
class ListenerTable
{
public:
    /// Appends a listener; the same one may be there several times.
    void Add(int key, Listener listener) { mLists[key].push_back({std::move(listener)}); }

    /// Removes the first listener of a key that matches.
    template <class Matches>
    void Remove(int key, const Matches& matches)
    {
        const auto found = mLists.find(key);
        if (found == mLists.end())
            return;

        std::vector<Entry>& list = found->second;
        const auto entry = std::find_if(list.begin(), list.end(),
                                        [&](const Entry& one) { return !one.removed && matches(one.listener); });
        if (entry == list.end())
            return;

        if (mWalks == 0)
        {
            list.erase(entry);
            return;
        }
        entry->removed = true;
        mKeysToPurge.push_back(key);
    }

    /// Calls a function with each listener of a key, those added meanwhile included. Adding one invalidates the
    /// reference, so the function copies what it calls.
    template <class Function>
    void Walk(int key, const Function& function)
    {
        const auto found = mLists.find(key);
        if (found == mLists.end())
            return;

        const WalkGuard guard(*this);
        const std::vector<Entry>& list = found->second;
        // By index, since the list may grow meanwhile; and not up to its size, which costs a division each time.
        for (size_t i = 0; list.begin() + i < list.end(); ++i)
        {
            if (!list[i].removed)
                function(list[i].listener);
        }
    }

    /// The nesting depth of the running iterations.
    int WalkDepth() const { return mWalks; }

    /// Takes the removed listeners out of their lists, as soon as no walk runs.
    void Purge()
    {
        mPurgeWaits = mWalks > 0;
        if (mPurgeWaits)
            return;

        for (const int key : mKeysToPurge)
            std::erase_if(mLists[key], [](const Entry& entry) { return entry.removed; });
        mKeysToPurge.clear();
    }

    /// Calls a function with the key and the listener of every entry, and whether it was removed and waits for the
    /// purge.
    template <class Function>
    void ForEach(const Function& function) const
    {
        for (const auto& [key, list] : mLists)
            for (const Entry& entry : list)
                function(key, entry.listener, entry.removed);
    }

private:
    struct Entry
    {
        Listener listener;
        bool removed = false;
    };

    /// A scope guard for the nesting depth.
    class WalkGuard
    {
    public:
        explicit WalkGuard(ListenerTable& table) : mTable(table) { ++mTable.mWalks; }

        ~WalkGuard()
        {
            if (--mTable.mWalks == 0 && mTable.mPurgeWaits)
                mTable.Purge();
        }

        WalkGuard(const WalkGuard&) = delete;
        WalkGuard& operator=(const WalkGuard&) = delete;

    private:
        ListenerTable& mTable;
    };

    std::unordered_map<int, std::vector<Entry>> mLists;
    std::vector<int> mKeysToPurge;
    int mWalks = 0;
    bool mPurgeWaits = false;
};

} // namespace brigade
