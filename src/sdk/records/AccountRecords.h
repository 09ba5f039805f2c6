#pragma once

#include "sdk/records/XQResult.h"

namespace brigade
{

/// A social account that is linked to the platform account.
struct XQSocialUser
{
    SdkText OpenId{};
    SdkText Token{};
    SdkText Nickname{};
    SdkText AvatarUrl{};
    SdkText Email{};
    XQSocialType Type{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"openId", &XQSocialUser::OpenId},     SdkProperty{"token", &XQSocialUser::Token},
            SdkProperty{"nickname", &XQSocialUser::Nickname}, SdkProperty{"avatarUrl", &XQSocialUser::AvatarUrl},
            SdkProperty{"email", &XQSocialUser::Email},       SdkProperty{"type", &XQSocialUser::Type}};
    }
};

/// A server and a status attached to the account.
struct XQGameParams
{
    SdkText Host{};
    SdkText Port{};
    int Status = 0;

    static auto Properties()
    {
        return std::tuple{SdkProperty{"host", &XQGameParams::Host}, SdkProperty{"port", &XQGameParams::Port},
                          SdkProperty{"status", &XQGameParams::Status}};
    }
};

/// The platform account.
struct XQUser
{
    SdkText ClientId{};
    SdkText QvId{}; ///< the id of the account
    SdkText SessionKey{};
    int64_t CreateTime = 0;
    bool IsNew = false; ///< created by this login
    std::optional<XQSocialUser> Facebook{};
    std::optional<XQSocialUser> Google{};
    std::optional<XQSocialUser> Gamecenter{};
    std::optional<XQSocialUser> Twitter{};
    std::optional<XQSocialUser> Siwa{};
    std::optional<XQGameParams> GameParams{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"clientId", &XQUser::ClientId},     SdkProperty{"qvId", &XQUser::QvId},
            SdkProperty{"sessionKey", &XQUser::SessionKey}, SdkProperty{"createTime", &XQUser::CreateTime},
            SdkProperty{"isNew", &XQUser::IsNew},           SdkProperty{"facebook", &XQUser::Facebook},
            SdkProperty{"google", &XQUser::Google},         SdkProperty{"gamecenter", &XQUser::Gamecenter},
            SdkProperty{"twitter", &XQUser::Twitter},       SdkProperty{"siwa", &XQUser::Siwa},
            SdkProperty{"gameParams", &XQUser::GameParams}};
    }
};

/// The answer of a login, reset, switch, bind or logout.
struct XQPassportResult : XQResult
{
    std::optional<XQUser> User{};

    static auto Properties()
    {
        return std::tuple_cat(std::tuple{SdkProperty{"user", &XQPassportResult::User}}, XQResult::Properties());
    }
};

/// The player's character in the game. Numbers are texts too.
struct XQPlayer
{
    SdkText PlayerId{};
    SdkText PlayerName{};
    SdkText ServerId{};
    SdkText Level{};
    SdkText VipLevel{};
    SdkText CreateTime{};

    /// The one that the facade fills and sends.
    static XQPlayer& Instance()
    {
        static XQPlayer instance;
        return instance;
    }

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"playerId", &XQPlayer::PlayerId}, SdkProperty{"playerName", &XQPlayer::PlayerName},
            SdkProperty{"serverId", &XQPlayer::ServerId}, SdkProperty{"level", &XQPlayer::Level},
            SdkProperty{"vipLevel", &XQPlayer::VipLevel}, SdkProperty{"createTime", &XQPlayer::CreateTime}};
    }
};

/// The game's description of itself.
struct XQGame
{
    SdkText GameVersion{};
    SdkText ResVersion{};
    SdkText Language{};

    /// The one that the facade fills and sends.
    static XQGame& Instance()
    {
        static XQGame instance;
        return instance;
    }

    static auto Properties()
    {
        return std::tuple{SdkProperty{"gameVersion", &XQGame::GameVersion},
                          SdkProperty{"resVersion", &XQGame::ResVersion}, SdkProperty{"language", &XQGame::Language}};
    }
};

} // namespace brigade
