#pragma once

namespace brigade
{

/// The table of the messages that the client handles itself.
class RecvHandler
{
public:
    static void RegisterHandlers();
    static void ClearHandlers();
};

} // namespace brigade
