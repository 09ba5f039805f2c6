#pragma once

namespace brigade
{

/// What every controller of a screen can do.
class IUIActionHandler
{
public:
    virtual ~IUIActionHandler() = default;

    virtual void DoOpen() = 0;
    virtual void DoClose() = 0;
};

} // namespace brigade
