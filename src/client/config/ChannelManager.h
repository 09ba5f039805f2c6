#pragma once

#include "core/Singleton.h"

#include <memory>

namespace RES
{
class PB_Channel;
} // namespace RES

namespace brigade
{

/// The distribution channel of this build.
class ChannelManager : public Singleton<ChannelManager>
{
public:
    int channelId = 0;

    /// Reads the id from the local configuration; one that is no number is reported and changes nothing.
    void Init();

    /// The channel's row; null before Init, and while the table lacks it. Once found, it stays.
    const RES::PB_Channel* GetPB();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    std::shared_ptr<const RES::PB_Channel> mRow; ///< keeps its table's memory through a hot update
};

} // namespace brigade
