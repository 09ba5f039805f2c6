#pragma once

#include <cstdint>
#include <span>

namespace brigade
{

class Envelope;

/// Finds the client's own handler of a received message. Whatever has none is the scripts' business.
class MsgHandler
{
public:
    struct Handler
    {
        int32_t command;
        void (*handle)(const Envelope& msg, int64_t time); ///< null when the client has nothing to do
        bool alsoToLua;
    };

    /// True when the message is handled completely, false when the scripts must get it too.
    static bool HandleMsg(const Envelope& msg, int64_t time);

    /// After an error result, ends the player's wait for the reply.
    static void HandleError(const Envelope& msg);

    /// The table must outlive its use.
    static void SetHandlers(std::span<const Handler> handlers) { sHandlers = handlers; }
    static void ClearHandlers() { sHandlers = {}; }

private:
    static inline std::span<const Handler> sHandlers;
};

} // namespace brigade
