#pragma once

#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

// The native side takes these as their numbers, and answers with a number or a member's name.

enum class XQLoginType
{
    Auto = 0,
    Guest = 1,
    FB = 10,
    GSI = 13,
    GC = 14,
    TWTR = 15,
    SIWA = 16
};

enum class XQSocialType
{
    FB = 10,
    GSI = 13,
    GC = 14,
    TWTR = 15,
    SIWA = 16,
    INS = 17,
    YT = 18,
    LINE = 19
};

enum class XQGrantType
{
    Notification = 0
};

enum class XQAuthorizationType
{
    Notification = 0,
    Tracking = 1
};

enum class XQOrderType
{
    Consumable = 0,
    NonConsumable = 1,
    AutoRenewable = 2
};

enum class XQPassportHandlerType
{
    Login = 0,
    Reset = 1,
    Switch = 2,
    Bind = 3,
    Logout = 4
};

enum class XQPaymentHandlerType
{
    Pay = 0,
    Repair = 1,
    Restore = 2
};

/// The channel of a traced event.
enum class XQEventType
{
    RUM = 0,   ///< monitoring, with the standard attributes
    FB = 1,    ///< outside analytics
    FIR = 2,   ///< outside analytics
    ADJ = 3,   ///< attribution
    ISADJ = 4, ///< attribution of an in-app ad
    CRUM = 5,  ///< monitoring, as it is
    QDA = 6    ///< in-house analytics
};

enum class XQNotificationStyle
{
    System = 0,
    Custom = 1
};

enum class XQShareDialogMode
{
    Auto = 0,
    Native = 1,
    Web = 4,
    Feed = 6
};

enum class XQSocialFilterType
{
    None = 0,
    Users = 1,
    NonUsers = 2
};

/// The members of an enumeration that may be read from JSON, by name.
using EnumMembers = std::vector<std::pair<std::string_view, int>>;

inline EnumMembers MembersOf(XQSocialType)
{
    return {{"FB", 10}, {"GSI", 13}, {"GC", 14}, {"TWTR", 15}, {"SIWA", 16}, {"INS", 17}, {"YT", 18}, {"LINE", 19}};
}

inline EnumMembers MembersOf(XQPassportHandlerType)
{
    return {{"Login", 0}, {"Reset", 1}, {"Switch", 2}, {"Bind", 3}, {"Logout", 4}};
}

inline EnumMembers MembersOf(XQPaymentHandlerType)
{
    return {{"Pay", 0}, {"Repair", 1}, {"Restore", 2}};
}

} // namespace brigade
