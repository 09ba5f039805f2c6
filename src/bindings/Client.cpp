/*
 * Registers the client's configuration, version, channel and player classes with the script
 * machine. Classes whose members are bound through Functions are used without an object, while
 * ChannelManager and PlayerInfoManager are reached through their Instance property first.
 * BindClient is the entry point and hands the machine to two local helpers.
 */
#include "bindings/Bindings.h"
#include "bindings/Records.h"
#include "client/chat/ChatLocalDataManager.h"
#include "client/config/ChannelManager.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/config/VersionManager.h"
#include "client/player/PlayerInfoManager.h"
#include "platform/script/ScriptType.h"

#include "common.pb.h"

namespace brigade
{

/// The only one is part of PlayerInfoManager, which lives as long as the process.
template <>
struct ScriptHolder<PlayerInfoWrap>
{
    using Type = PlayerInfoWrap*;
};

namespace
{

void BindConfiguration(ScriptMachine& scripts)
{
    // Get and HasObb are bound as functions of the class, so a script needs no Config object.
    ScriptType<Config>(scripts, "Config").Functions<&Config::Get, &Config::HasObb>();

    using Served = ConfigServer;
    ScriptType<Served>(scripts, "ConfigServer")
        .Functions<&Served::Init, &Served::ReInit, &Served::Get, &Served::GetBool, &Served::GetInt, &Served::GetLong>();

    using Channel = ChannelManager;
    // channelId is bound as a field of the instance, so scripts read it through Instance and not
    // from the class.
    ScriptType<Channel>(scripts, "ChannelManager")
        .Property<&Channel::Instance>("Instance")
        .Fields<&Channel::channelId>()
        .Methods<&Channel::Init, &Channel::GetPB, &Channel::Clear>();

    using Version = VersionManager;
    ScriptType<Version>(scripts, "VersionManager")
        .Functions<&Version::GetApkVersion, &Version::GetResVersion, &Version::GetApkResVersion,
                   &Version::GetFullVersion, &Version::GetFightCheckNum, &Version::GetSvnVersion>();
}

void BindPlayerInfo(ScriptMachine& scripts)
{
    using Self = PlayerInfoWrap;
    // The ScriptHolder specialization above must stay ahead of this line: C++ requires a
    // specialization to be declared before the first use that would instantiate the general
    // template. The three skin members are bound as properties and not as fields, so a script's
    // access to them runs code.
    ScriptType<Self>(scripts, "PlayerInfoWrap")
        .Fields<&Self::Id, &Self::NickName, &Self::Rank, &Self::Level, &Self::HeroIdInUse, &Self::BPEnableAdvanced,
                &Self::BPLevel, &Self::Noble, &Self::Gender, &Self::ServerRegion, &Self::ServerProvider>()
        .Property<&Self::HeroSkinIdInUse>("HeroSkinIdInUse")
        .Property<&Self::HeroSkinInUseIsAdvance>("HeroSkinInUseIsAdvance")
        .Property<&Self::HeroSkinInUsePendantIds>("HeroSkinInUsePendantIds");

    using Info = PlayerInfoManager;
    // SelfPlayerInfo is the way from this manager to the PlayerInfoWrap bound above.
    ScriptType<Info>(scripts, "PlayerInfoManager")
        .Property<&Info::Instance>("Instance")
        .Fields<&Info::SelfPlayerInfo, &Info::CountryIsoCode, &Info::ClientIp, &Info::Isp, &Info::Asn, &Info::City>()
        .Methods<&Info::Clear>();

    using Chat = ChatLocalDataManager;
    ScriptType<Chat>(scripts, "ChatLocalDataManager")
        .Functions<&Chat::ReadChatLocalDataAsync, &Chat::SavePrivateChatLocalDataAsync,
                   &Chat::RemovePrivateChatLocalData, &Chat::ClearAllPrivateChatLocalData,
                   &Chat::CheckFileBelongToUid>();
}

} // namespace

void BindClient(ScriptMachine& scripts)
{
    BindConfiguration(scripts);
    BindPlayerInfo(scripts);
}

} // namespace brigade
