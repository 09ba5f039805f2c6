#pragma once

namespace brigade
{

/// The keys of the preferences that the client shares between its modules.
namespace PlayerprefsConst
{

inline constexpr const char* T_KEY_check_obb = "T_KEY_check_obb"; ///< the expansion file was looked for once
inline constexpr const char* T_KEY_check_device_quality_num = "T_KEY_check_device_quality_num"; ///< measurements so far
inline constexpr const char* T_KEY_check_device_quality = "T_KEY_check_device_quality"; ///< the level measured last
inline constexpr const char* T_KEY_HAS_BGM = "T_KEY_HAS_BGM";                           ///< reserved
inline constexpr const char* T_KEY_HAS_EFFECT = "T_KEY_HAS_EFFECT";                     ///< reserved
inline constexpr const char* T_KEY_VOLUME = "T_KEY_VOLUME";                             ///< reserved
inline constexpr const char* T_KEY_BUILD_VERSION = "T_KEY_BUILD_VERSION"; ///< the package version of the last start
inline constexpr const char* T_KEY_BUILD_NUMBER = "T_KEY_BUILD_NUMBER";   ///< the resource version installed last
inline constexpr const char* T_KEY_UID = "T_KEY_UID";           ///< the player who was logged in last, as text
inline constexpr const char* User_ServerIp = "T_User_ServerIp"; ///< reserved
inline constexpr const char* T_PERMISSION = "T_PERMISSION";     ///< the permissions were asked for once
inline constexpr const char* T_FTP_LOG_UPLOAD_COUNT = "T_KEY_FTP_LOG_UPLOAD_COUNT"; ///< traces sent from this device
inline constexpr const char* T_KEY_OPEN_ALL_LOG = "T_KEY_OPEN_ALL_LOG";             ///< the full battle trace is on
inline constexpr const char* T_KEY_LOG_NO_NET = "T_KEY_LOG_NO_NET";                 ///< how often no network was found
inline constexpr const char* T_KEY_fight_check_num = "T_KEY_fight_check_num";       ///< the highest number seen
inline constexpr const char* T_XQSDK_DEVICE_ID = "T_XQSDK_DEVICE_ID";               ///< the device's id in telemetry
inline constexpr const char* T_FISHING_ROD_USE_NUMBER = "T_FISHING_ROD_USE_NUMBER"; ///< how often the rod was used
inline constexpr const char* Profile_Restored = "Profile_Restored"; ///< the scripts have restored the player's choices

} // namespace PlayerprefsConst

} // namespace brigade
