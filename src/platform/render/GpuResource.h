#pragma once

#include <cstdint>
#include <memory>

namespace brigade
{

/// Base of what the screen keeps a copy of on the graphics card. A copy of the object is a resource of its own.
class GpuResource
{
public:
    /// A number of its own, never used again in this process.
    std::uint64_t ResourceId() const { return *mId; }

    /// Expires with the object.
    std::weak_ptr<const void> Lifetime() const { return mId; }

    /// Grows with every change of the content.
    std::uint64_t Revision() const { return mRevision; }

    GpuResource& operator=(const GpuResource&) = delete;

protected:
    GpuResource() = default;
    GpuResource(const GpuResource&) {}
    ~GpuResource() = default;

    void MarkChanged() { ++mRevision; }

private:
    static inline std::uint64_t sLastId = 0;

    const std::shared_ptr<const std::uint64_t> mId = std::make_shared<std::uint64_t>(++sLastId);
    std::uint64_t mRevision = 1;
};

} // namespace brigade
