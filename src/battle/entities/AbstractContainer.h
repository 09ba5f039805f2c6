#pragma once

#include "battle/entities/AbstractMoveable.h"
#include "battle/types/ContainerType.h"

namespace brigade
{

/// A battle object that holds others, as a stack: bottom first, top last.
class AbstractContainer : public AbstractMoveable
{
public:
    explicit AbstractContainer(ContainerType type);

    ContainerType GetContainerType() const { return mContainerType; }
    /// The type under which recipes are looked up.
    virtual ContainerType GetVirtualType() const { return mContainerType; }
    /// A number for the views and the tutorial; puts do not check it.
    int Capacity() const { return mCapacity; }
    void SetCapacity(int capacity) { mCapacity = capacity; }

    /// Valid until the next put or take.
    std::span<AbstractMoveable* const> GetContents() const { return mContents; }
    int ContentCount() const { return static_cast<int>(mContents.size()); }
    /// Each is null when there is no such content.
    AbstractMoveable* GetContent(int index) const
    {
        return index >= 0 && index < ContentCount() ? mContents[index] : nullptr;
    }
    AbstractMoveable* GetTopContent() const { return mContents.empty() ? nullptr : mContents.back(); }
    AbstractMoveable* GetBottomContent() const { return mContents.empty() ? nullptr : mContents.front(); }
    /// The innermost of the top contents: the soup in the pot, or the pot when it is empty.
    AbstractMoveable* GetInsideContent() const;
    bool HasContent() const { return !mContents.empty(); }
    virtual bool CheckEmpty() const { return mContents.empty(); }

    /// Whether this container accepts the content.
    virtual bool CanPut(AbstractMoveable* content, int handler) = 0;
    /// Whether the content may come here in a swap.
    virtual bool CanExchange(AbstractMoveable* content, int handler);
    /// Produces a new content into the target.
    virtual bool TryGenContentTo(AbstractMoveable* /*target*/, int /*handler*/, bool /*valid*/) { return false; }

    /// Checks nothing: the caller has asked CanPut and taken the content out of its former holder.
    virtual void PutContent(AbstractMoveable* content, int handler, bool top);
    virtual void TakeContent(AbstractMoveable* content, int handler);
    /// Releases all contents, from the top down.
    virtual void ClearContent();
    /// Makes the view place the contents anew.
    void ResetContentsTransform();

    bool TryMix(AbstractMoveable* content, int handler, bool valid, bool self) override;
    bool TryExchange(AbstractMoveable* content, int handler, bool valid) override;
    /// Also asks down the top contents.
    bool CheckInsideSameTeam(AbstractMoveable* other, int handler) override;
    /// Passes the flag down to all contents.
    void ChangeWorking(bool working) override;
    void Rebuild2() override;
    /// Releases the contents first.
    void Release() override;
    void Clear() override;

protected:
    std::vector<AbstractMoveable*> mContents;

private:
    ContainerType mContainerType;
    int mCapacity = 0;
};

} // namespace brigade
