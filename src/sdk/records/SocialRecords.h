/*
 * Holds the data of the social features: what is sent for notifications, shares, invitations and
 * requests, and what comes back about friends and game requests. Each record's Properties pairs
 * key names with member pointers, so one list serves all instances of the type. A new field needs
 * its own entry there, or code that goes by the list will not see it. Optional fields start
 * absent, which differs from an empty text or list.
 */
#pragma once

#include "sdk/records/XQResult.h"

namespace brigade
{

// One entry of the list in XQFriendsResult. Any of its texts may be absent.
struct XQFriend
{
    SdkText OpenId{};
    SdkText Nickname{};
    SdkText AvatarUrl{};

    static auto Properties()
    {
        return std::tuple{SdkProperty{"openId", &XQFriend::OpenId}, SdkProperty{"nickname", &XQFriend::Nickname},
                          SdkProperty{"avatarUrl", &XQFriend::AvatarUrl}};
    }
};

/// A local notification to schedule.
struct XQNotification
{
    SdkText Title{};
    SdkText Subtitle{};
    SdkText Message{};
    SdkText Data{};
    SdkText AudioName{};
    int Delay = 0; ///< in seconds
    // Starts as System, the member with the value 0.
    XQNotificationStyle Style{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"title", &XQNotification::Title},         SdkProperty{"subtitle", &XQNotification::Subtitle},
            SdkProperty{"message", &XQNotification::Message},     SdkProperty{"data", &XQNotification::Data},
            SdkProperty{"audioName", &XQNotification::AudioName}, SdkProperty{"delay", &XQNotification::Delay},
            SdkProperty{"style", &XQNotification::Style}};
    }
};

/// A photo to share.
struct XQPhotoContent
{
    SdkText Caption{};
    SdkText ImageUrl{};
    // Raw bytes, an alternative to naming the picture by ImageUrl. Nothing here stops both from
    // being set, or neither.
    std::optional<std::vector<uint8_t>> ImageData{};
    SdkText LinkUrl{};
    // Starts as Auto, the member with the value 0.
    XQShareDialogMode DialogMode{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"caption", &XQPhotoContent::Caption}, SdkProperty{"imageUrl", &XQPhotoContent::ImageUrl},
            SdkProperty{"imageData", &XQPhotoContent::ImageData}, SdkProperty{"linkUrl", &XQPhotoContent::LinkUrl},
            SdkProperty{"dialogMode", &XQPhotoContent::DialogMode}};
    }
};

/// A link to share.
struct XQLinkContent
{
    SdkText LinkUrl{};
    SdkText Quote{};
    XQShareDialogMode DialogMode{};

    static auto Properties()
    {
        // The key names are matched as text, so renaming a member must leave its key as it is.
        return std::tuple{SdkProperty{"linkUrl", &XQLinkContent::LinkUrl}, SdkProperty{"quote", &XQLinkContent::Quote},
                          SdkProperty{"dialogMode", &XQLinkContent::DialogMode}};
    }
};

// The texts of an invitation. Unlike XQRequestContent, it has no recipients, data or filter.
struct XQInviteContent
{
    SdkText Title{};
    SdkText Message{};

    static auto Properties()
    {
        return std::tuple{SdkProperty{"title", &XQInviteContent::Title},
                          SdkProperty{"message", &XQInviteContent::Message}};
    }
};

/// A game request to friends.
struct XQRequestContent
{
    SdkText Title{};
    SdkText Message{};
    SdkText Data{};
    // An absent list and an empty one are different values, so leave it unset when no recipients
    // are named.
    std::optional<std::vector<std::string>> Recipients{};
    // Starts as None, the member with the value 0.
    XQSocialFilterType FilterType{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"title", &XQRequestContent::Title}, SdkProperty{"message", &XQRequestContent::Message},
            SdkProperty{"data", &XQRequestContent::Data}, SdkProperty{"recipients", &XQRequestContent::Recipients},
            SdkProperty{"filterType", &XQRequestContent::FilterType}};
    }
};

struct XQFriendsResult : XQResult
{
    std::optional<std::vector<XQFriend>> Friends{};

    static auto Properties()
    {
        // This Properties hides the one of XQResult, so the inherited entries have to be appended
        // by hand. Without tuple_cat the list would hold only "friends".
        return std::tuple_cat(std::tuple{SdkProperty{"friends", &XQFriendsResult::Friends}}, XQResult::Properties());
    }
};

/// The answer of an invitation or a request.
struct XQGameReqResult : XQResult
{
    SdkText RequestId{};
    std::optional<std::vector<std::string>> Recipients{};

    static auto Properties()
    {
        // Its own two entries come first, then those of XQResult, as in XQFriendsResult.
        return std::tuple_cat(std::tuple{SdkProperty{"requestId", &XQGameReqResult::RequestId},
                                         SdkProperty{"recipients", &XQGameReqResult::Recipients}},
                              XQResult::Properties());
    }
};

} // namespace brigade
