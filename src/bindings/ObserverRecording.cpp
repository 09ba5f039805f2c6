/*
 * Offers the observer recording to scripts through the type of EvolutionManager. The bound
 * functions take no receiver: they reach the one ObserverRecording through Recording() and forward
 * to it. Pages of an observed battle arrive as serialized protobuf and go through DecodePage
 * before the recording sees them.
 */
#include "client/records/ObserverRecording.h"
#include "battle/engine/EvolutionManager.h"
#include "bindings/Bindings.h"
#include "platform/script/ScriptType.h"

#include <stdexcept>

#include "cs_observer.pb.h"

namespace brigade
{
namespace
{

ObserverRecording& Recording()
{
    // Asks for the instance at each call, so the bindings hold no pointer of their own. The
    // instance must exist by then.
    return *ObserverRecording::Instance();
}

/// Scripts hold a message as its bytes.
ProtoPkg::GetObserverBattleDataRsp DecodePage(const std::string& bytes)
{
    ProtoPkg::GetObserverBattleDataRsp page;
    if (!page.ParseFromString(bytes))
        throw std::invalid_argument("these bytes are no page of an observed battle");
    return page;
}

// Plain auto returns by value, so the caller gets a copy of the field; a change has to go back
// through WriteOfRecording.
template <auto Field>
auto ReadOfRecording()
{
    return Recording().*Field;
}

template <auto Field>
void WriteOfRecording(decltype(ReadOfRecording<Field>()) value)
{
    Recording().*Field = value;
}

template <auto... Fields>
void BindFieldsOfRecording(ScriptType<EvolutionManager>& type)
{
    (type.Property<&ReadOfRecording<Fields>, &WriteOfRecording<Fields>>(ScriptNameOf<Fields>()), ...);
}

std::string RecordData()
{
    return Recording().RecordData();
}

void SetRecordData(const std::string& page)
{
    Recording().SetRecordData(DecodePage(page));
}

void AddMatchInfo(std::string_view match)
{
    Recording().AddMatchInfo(match);
}

void AddFrames(const std::vector<std::string>& frames)
{
    Recording().AddFrames(frames);
}

void RecordFrameData(const std::string& page)
{
    Recording().RecordFrameData(DecodePage(page));
}

void RecordObserverBin()
{
    Recording().RecordObserverBin();
}

} // namespace

/// Scripts know the recording as a part of the trace.
void BindObserverRecording(ScriptMachine& scripts)
{
    using R = ObserverRecording;
    ScriptType<EvolutionManager> type(scripts);
    BindFieldsOfRecording<&R::RecordMatchInfo, &R::RecordFrame, &R::GetFrameData, &R::CurFrame>(type);
    // Reading recordData gives the recording's own string, while writing it takes the bytes of a
    // page and throws if they do not parse.
    type.Property<&RecordData, &SetRecordData>("recordData")
        .Functions<&AddMatchInfo, &AddFrames, &RecordFrameData, &RecordObserverBin>();
}

} // namespace brigade
