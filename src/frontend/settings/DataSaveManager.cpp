/*
 * Keeps the control positions in a binary file of frames, each a four-byte length followed by a
 * protobuf message. Reading takes the frames in turn, and the last one that parses becomes the
 * message held in memory. Saving runs in the order read, change, write, so fields that this code
 * does not touch survive, and the file then consists of a single frame. Positions are held as
 * whole tenths and turned back into floats on the way out.
 */
#include "frontend/settings/DataSaveManager.h"

#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "platform/device/Device.h"
#include "platform/io/Files.h"

#include <algorithm>
#include <cmath>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <map>
#include <utility>

#include "PB_PlayerLocalData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

using LocalData = PB_PlayerLocalData::PB_PlayerLocalDatas;

constexpr int ControlLayout = 0;
constexpr size_t FrameHeaderSize = 4; ///< the big-endian length

bool sIsSaving = false;

// One message for the whole process, built on first use. It keeps its content when the file is
// missing or unreadable.
LocalData& PlayerData()
{
    static LocalData data;
    return data;
}

std::string LocalDataPath()
{
    return ResManager::persistentDataPath() + "/player_data_local.bin";
}

/// The controls by ascending index, and after them the fields of other versions. The library would write an index of 0,
/// which the format leaves out, and in an order that differs from one start to the next.
std::string Serialize(LocalData data)
{
    // A protobuf tag is the field number shifted by three, plus the wire type: 2 for
    // length-prefixed data, 0 for a varint. A map entry is itself a message with the key as field
    // 1 and the value as field 2.
    constexpr uint32_t Controls = 1 << 3 | 2, Key = 1 << 3, Value = 2 << 3 | 2; // the tags
    std::map<int, std::string> positions;
    for (const auto& [index, position] : data.controls())
        positions[index] = position.SerializeAsString();

    std::string bytes;
    {
        using Stream = google::protobuf::io::CodedOutputStream;
        // The streams live only in this block: their destructors give back unused buffer space, so
        // the string has its true length only after the closing brace.
        google::protobuf::io::StringOutputStream sink(&bytes);
        Stream stream(&sink);
        for (const auto& [index, value] : positions)
        {
            const auto size = static_cast<uint32_t>(value.size());
            // The size of the key with its one-byte tag. For index 1 and a value of 4 bytes the
            // entry takes 2 + 1 + 1 + 4 = 8 bytes; for index 0 the key is left out and it takes 6.
            const size_t keySize = index == 0 ? 0 : 1 + Stream::VarintSize32SignExtended(index);
            stream.WriteTag(Controls);
            stream.WriteVarint32(static_cast<uint32_t>(keySize + 1 + Stream::VarintSize32(size)) + size);
            if (index != 0)
            {
                stream.WriteTag(Key);
                stream.WriteVarint32SignExtended(index);
            }
            stream.WriteTag(Value);
            stream.WriteVarint32(size);
            stream.WriteString(value);
        }
    }
    // The argument is a copy, so clearing it does not touch the caller's message. Protobuf accepts
    // fields in any order, so the two parts joined still form one message.
    data.clear_controls();
    return bytes + data.SerializeAsString();
}

int ToTenths(float value)
{
    // Cuts toward zero: 12.34 becomes 123. NaN is caught first because clamp would let it through,
    // and the limits stay inside the range of int, outside which the cast is undefined.
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value * 10, -2e9f, 2e9f));
}

std::vector<Vector2> DefaultControlLayout()
{
    const Device& device = Device::Current();
    const float ratio = static_cast<float>(device.screenHeight) / static_cast<float>(device.screenWidth);
    const RES::PB_ButtonLocation* row = &RES::PB_ButtonLocation::default_instance();
    // The lower limit belongs to a range and the upper does not, so neighbouring rows can share a
    // limit. A screen of 1920 by 1080 has the ratio 0.5625. If several rows match, the last wins;
    // if none does, the message's default instance serves.
    for (const RES::PB_ButtonLocation& each : DataManager::Instance()->GetIntALL<RES::PB_ButtonLocation>())
        if (each.height_weight_ratio_min_limit() <= ratio && ratio < each.height_weight_ratio_max_limit())
            row = &each;
    return {{row->joystick_x_axis(), row->joystick_y_axis()},    {row->click_x_axis(), row->click_y_axis()},
            {row->skill_x_axis(), row->skill_y_axis()},          {row->buff_x_axis(), row->buff_y_axis()},
            {row->earpiece_x_axis(), row->earpiece_y_axis()},    {row->mic_x_axis(), row->mic_y_axis()},
            {row->quick_word_x_axis(), row->quick_word_y_axis()}};
}

} // namespace

void DataSaveManager::ReadLocalDataCache()
{
    const std::string path = LocalDataPath();
    const std::string bytes = Files::Exists(path) ? Files::Read(path).value_or("") : "";
    for (std::string_view rest = bytes; !rest.empty();)
    {
        size_t length = 0;
        // The bytes 0, 0, 1, 2 give 258. With fewer than four bytes left the number means nothing,
        // and the size test below rejects it.
        for (const unsigned char byte : rest.substr(0, FrameHeaderSize))
            length = length << 8 | byte;
        // The first test must come first, or the unsigned subtraction would wrap. A frame that is
        // cut off ends the reading, but the frames before it still count.
        if (rest.size() < FrameHeaderSize || length > rest.size() - FrameHeaderSize)
            return Debugger::LogError("{0} is cut off", path);

        // Parsed into a local message, so that a damaged frame leaves the held one intact. Its
        // length is still known, so reading goes on behind it.
        if (LocalData frame; frame.ParseFromArray(rest.data() + FrameHeaderSize, static_cast<int>(length)))
            PlayerData() = std::move(frame);
        else
            Debugger::LogError("{0} is damaged", path);
        rest.remove_prefix(FrameHeaderSize + length);
    }
}

void DataSaveManager::BeginSavePlayerDataCache()
{
    ReadLocalDataCache();
    sIsSaving = true;
}

void DataSaveManager::EndSavePlayerDataCache()
{
    if (!std::exchange(sIsSaving, false))
        return;
    const std::string frame = Serialize(PlayerData());
    std::string header;
    // Highest byte first, as the reader expects; each cast keeps the low eight bits.
    for (const int shift : {24, 16, 8, 0})
        header += static_cast<char>(frame.size() >> shift);
    Files::Write(LocalDataPath(), header + frame);
}

void DataSaveManager::CachePlayerDataControlPos(int kind, const std::vector<Vector2>& positions)
{
    if (kind != ControlLayout)
        return;
    BeginSavePlayerDataCache();
    auto& controls = *PlayerData().mutable_controls();
    // An empty list therefore stores no positions, which is how a reset brings the defaults back.
    controls.clear();
    for (int i = 0; i < std::ssize(positions); ++i)
    {
        controls[i].set_x(ToTenths(positions[i].x));
        controls[i].set_y(ToTenths(positions[i].y));
    }
    EndSavePlayerDataCache();
}

std::vector<Vector2> DataSaveManager::GetVector2s(int kind)
{
    ReadLocalDataCache();
    if (kind != ControlLayout)
        return {};
    std::vector<Vector2> positions = DefaultControlLayout();
    for (const auto& [index, stored] : PlayerData().controls())
        if (index >= 0 && index < std::ssize(positions))
            positions[index] = {static_cast<float>(stored.x()) / 10, static_cast<float>(stored.y()) / 10};
    return positions;
}

} // namespace brigade
