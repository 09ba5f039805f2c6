/*
 * Plays generated tones through AudioManager and MusicManager and checks which source sounds, with
 * which clip and how loud. Both managers are singletons that outlive a test, so the fixture clears
 * the audio before each test and the music after it. Fades and delays move on as Run lets frames
 * pass, so the number of frames decides whether a check sees the middle of a fade or its end. The
 * last test builds a character from a blueprint and lets its components use all of this together.
 */
#include "framework/ComponentClasses.h"
#include "framework/ports/StoredSettings.h"
#include "framework/sound/AudioCue.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/LoopAudioCue.h"
#include "framework/sound/MusicCue.h"
#include "framework/sound/MusicManager.h"
#include "framework/sound/PlayerStateAudio.h"
#include "framework/sound/StateMachineTrigger.h"
#include "platform/audio/AudioListener.h"
#include "platform/scene/Blueprint.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Plugged.h"
#include "support/Scene.h"
#include "support/Tone.h"

namespace brigade
{

namespace
{

class SoundTest : public SceneTest
{
protected:
    SoundTest()
    {
        audio.Clear();
        Run();
    }
    ~SoundTest() override { MusicManager::Instance()->Clear(); }

    // The two clips have the same content but are separate objects, so comparing pointers tells
    // which one a source has.
    const std::shared_ptr<AudioClip> clip = AudioClip::Parse(Tone(10));
    const std::shared_ptr<AudioClip> other = AudioClip::Parse(Tone(10));
    AudioManager& audio = *AudioManager::Instance();
};

} // namespace

TEST_F(SoundTest, UsesASourceAgainOnceItIsFree)
{
    const SavedValue maxSounds(Application::maxSounds);
    audio.SetAudioMaxNumber(2);
    AudioSource* const first = audio.PlaySound(clip, AudioSourceType::Effect, false, 0);
    AudioSource* const second = audio.PlaySound(clip, AudioSourceType::Effect, false, 0);
    ASSERT_TRUE(first && second);
    EXPECT_NE(first, second);
    // Both allowed sources are playing, so a third sound is refused. The music source is there all
    // the same.
    EXPECT_FALSE(audio.PlaySound(other, AudioSourceType::Effect, false, 0));
    EXPECT_TRUE(audio.GetBgmSource());

    audio.PauseSound(*first, 0);
    // A paused source counts as free: the new sound takes it over and replaces its clip and its
    // group.
    EXPECT_EQ(audio.PlaySound(other, AudioSourceType::OS, false, 0), first);
    EXPECT_EQ(first->Clip(), other);
    EXPECT_EQ(first->OutputGroup()->path, "VolumeEffect/OS");

    audio.StopSound(second, 0);
    // Destroys the source that was stopped and leaves the one that still plays.
    audio.Clear();
    Handle<AudioSource> stopped = second;
    EXPECT_FALSE(stopped);
    EXPECT_TRUE(first->IsPlaying());
}

TEST_F(SoundTest, WhatIsAskedNextEndsAFade)
{
    AudioSource& source = *audio.PlaySound(clip, AudioSourceType::Effect, true, 1);
    EXPECT_EQ(source.Volume(), 0);
    // The fade lasts one second from silence: after four frames the volume is about half, and
    // after twelve it is full.
    Run(4);
    EXPECT_NEAR(source.Volume(), 0.5f, 0.2f);
    Run(8);
    EXPECT_EQ(source.Volume(), 1);

    audio.StopSound(source, 1);
    Run(2);
    // Must cancel the fade to silence. If that went on, it would stop the source within the twenty
    // frames below. The resume further down does the same to a fading pause.
    audio.PlayerManager().PlaySound(source, other, true, 0);
    Run(20);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(source.Volume(), 1);

    audio.PauseSound(source, 1);
    Run(2);
    audio.ResumeSound(source, 0);
    Run(20);
    EXPECT_TRUE(source.IsPlaying());

    audio.StopSound(source, 0.5f);
    Run(10);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_FALSE(source.Clip());
}

TEST_F(SoundTest, ThePathTellsTheTypeAndTheTypeTheGroup)
{
    // The folder right after SoundClips tells the type, by name or by number. Case matters, so
    // music is not Music, and whatever names no type falls back to Effect.
    const std::pair<const char*, AudioSourceType> paths[] = {
        {"SoundClips/UISounds/@a/click.wav", AudioSourceType::UISounds},
        {"x/SoundClips/CG/a.wav", AudioSourceType::CG},
        {"SoundClips/2/a.wav", AudioSourceType::CG},
        {"SoundClips/music/a.wav", AudioSourceType::Effect},
        {"SoundClips/a.wav", AudioSourceType::Effect},
        {"SoundClips//a.wav", AudioSourceType::Effect},
        {"Sounds/Music/a.wav", AudioSourceType::Effect},
    };
    for (const auto& [path, type] : paths)
        EXPECT_EQ(MixerManager::GetSourceType(path), type) << path;

    EXPECT_EQ(MixerManager::GetGroupName(AudioSourceType::CG), "VolumeMusic/CG");
    CapturedLog log;
    auto& mixer = *audio.GetComponent<MixerManager>();
    EXPECT_FALSE(mixer.GetMixerGroup(AudioSourceType::START));
    EXPECT_FALSE(mixer.GetMixerGroup(AudioSourceType::START));
    // The second request for the missing group is not logged again.
    EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(SoundTest, VolumesAreHeardInDecibels)
{
    struct Settings : Plugged<StoredSettings>
    {
        int Setting(SettingItem item) override { return item == SettingItem::VolumeMusic ? 500 : 0; }
    } settings;

    // 0.5 and 0.1 follow 10 * log10(volume), while 0.75 lies halfway between -3 and 0. Zero and
    // anything below it end at -80.
    const std::pair<float, float> decibels[] = {{1, 0},      {0.75f, -1.5f}, {0.5f, -3.0103f},
                                                {0.1f, -10}, {0, -80},       {-1, -80}};
    for (const auto& [volume, expected] : decibels)
        EXPECT_NEAR(MixerManager::FixValue(volume), expected, 1e-4) << volume;

    AudioSource& music = *audio.GetBgmSource();
    audio.SetAudioMixerGroup(music, AudioSourceType::Music);
    audio.SetSoundEnable(AudioVolumeType::VolumeMusic, true);
    // The setting of 500 is heard as a volume of 0.5, which is -3.0103 decibels, and 10^(-3.0103 /
    // 20) is 0.707.
    EXPECT_NEAR(music.Loudness(), 0.707f, 1e-3f);
    audio.SetSoundEnable(AudioVolumeType::VolumeMusic, false);
    EXPECT_NEAR(music.Loudness(), 0, 1e-3f);

    // A muted group keeps its volume.
    audio.SetMuted(AudioSourceType::Music, true);
    // Nothing is heard of this while the group is muted, but it is remembered: lifting the mute
    // brings back 0.707.
    audio.SetSoundEnable(AudioVolumeType::VolumeMusic, true);
    EXPECT_EQ(music.Loudness(), 0);
    audio.SetMuted(AudioSourceType::Music, false);
    EXPECT_NEAR(music.Loudness(), 0.707f, 1e-3f);

    // A script may name a volume that there is none of.
    CapturedLog log;
    AudioSource& sound = *audio.PlaySound(clip, AudioSourceType::Effect, false, 0);
    audio.SetVolume(AudioVolumeType::VolumeEffect, 0);
    audio.SetSoundEnable(static_cast<AudioVolumeType>(2), true);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Not Find Audio Type2"));
    EXPECT_NEAR(sound.Loudness(), 0, 1e-3f);
    // AudioManager outlives the test, so the volumes go back to full for those that follow.
    audio.SetVolume(AudioVolumeType::VolumeEffect, 1);
    audio.SetVolume(AudioVolumeType::VolumeMusic, 1);
}

TEST_F(SoundTest, SomebodyAlwaysListens)
{
    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<AudioListener>();
    camera.SetActive(false);
    audio.GetComponent<AudioListener>()->Destroy();
    // The camera's listener is inactive and does not count, and the manager's own was just
    // destroyed, so a new one has to be added.
    AudioPlayerManager::InitAudioListener(audio.Object());
    EXPECT_TRUE(audio.GetComponent<AudioListener>());
}

TEST_F(SoundTest, MusicGoesBackToWhatPlayedBefore)
{
    auto& music = *MusicManager::Instance();
    AudioSource& source = *audio.GetBgmSource();
    music.Play(clip);
    music.Play(other);
    Run(20);
    EXPECT_EQ(source.Clip(), other);

    music.Pause();
    Run(10);
    EXPECT_FALSE(source.IsPlaying());
    audio.Clear(); // as every loading does
    music.Resume();
    // Clear removes idle sources, but the paused music source must survive it; the reference taken
    // at the start is used again below.
    EXPECT_TRUE(audio.GetBgmSource()->IsPlaying());

    // Ends the current music and returns to the clip before it. The second Stop finds none before
    // that, so the source fades out over some frames and falls silent.
    music.Stop(false);
    EXPECT_EQ(source.Clip(), clip);
    Run(20);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(source.Volume(), 1);

    music.Stop(false);
    Run(2);
    EXPECT_TRUE(source.IsPlaying());
    Run(10);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, ComponentsPlayWhatTheirModelNames)
{
    RegisterFrameworkComponents();
    PackedAssets assets;
    assets.Add("SoundClips/OS/@chef/hello.wav", Tone(1));
    assets.Open();
    const auto model = Blueprint::Parse(R"({"name": "Chef", "components": [
        {"type": "LoopAudioCue", "Clip": "SoundClips/OS/@chef/hello.wav"},
        {"type": "MusicCue", "clip": "SoundClips/OS/@chef/hello.wav", "delay": 0.5},
        {"type": "AudioCue", "clip": "SoundClips/OS/@chef/hello.wav", "autoPlay": true, "Type": 3},
        {"type": "PlayerStateAudio", "Audios": [
            {"AnimationName": 5, "PauseMusic": true, "Audios": ["SoundClips/OS/@chef/hello.wav"]}]}]})");
    SceneObject& chef = model->Instantiate();
    AudioSource& music = *audio.GetBgmSource();
    EXPECT_FALSE(music.IsPlaying());
    // The music cue waits for its delay of 0.5 seconds, which six frames are enough to pass.
    Run(6);
    EXPECT_TRUE(music.IsPlaying());

    // One source sings the cue; the loop and the state get one each.
    const auto playing = [&]
    {
        int count = 0;
        for (const AudioSource* const source : audio.Object().GetComponentsInChildren<AudioSource>())
            count += source->IsPlaying() && source != &music;
        return count;
    };
    EXPECT_EQ(playing(), 1);
    auto& loop = *chef.GetComponent<LoopAudioCue>();
    loop.SetEnable(true);
    // Enabling the loop again must not start it twice, so the count goes up by one only.
    loop.SetEnable(true);
    EXPECT_EQ(playing(), 2);

    auto& voice = *chef.GetComponent<PlayerStateAudio>();
    voice.PlayStateAudio(AnimStateName::UIWin);
    // The voice says nothing until it is enabled, so the count has not changed.
    EXPECT_EQ(playing(), 2);
    voice.SetEnable(true);
    voice.PlayStateAudio(AnimStateName::UIWin);
    EXPECT_EQ(playing(), 3);
    Run(10);
    // The cue and the voice have ended by now and only the loop sounds. The music stays off, since
    // PauseMusic holds it for as long as the state lasts.
    EXPECT_FALSE(music.IsPlaying());
    EXPECT_EQ(playing(), 1);

    chef.SetActive(false);
    EXPECT_EQ(playing(), 0);
    // Hiding the character also gives back the music that its voice had paused.
    EXPECT_TRUE(music.IsPlaying());
    voice.SetEnable(true);
    chef.SetActive(true);
    // Counted anew, because the character's cues may start again when it appears.
    const int cues = playing();
    voice.PlayStateAudio(AnimStateName::UIWin);
    EXPECT_EQ(playing(), cues) << "silent again each time it appears";

    // The animation asks for the same; a character without a voice stays silent.
    Run(6);
    voice.SetEnable(true);
    StateMachineTrigger trigger;
    trigger.AnimName = AnimStateName::UIWin;
    trigger.OnStateEnter(audio.Object());
    const int before = playing();
    trigger.OnStateEnter(chef);
    EXPECT_EQ(playing(), before + 1);
    Run(10);
    EXPECT_FALSE(music.IsPlaying());
    // Leaving the state ends the pause that PauseMusic began on entering it.
    trigger.OnStateExit(chef);
    EXPECT_TRUE(music.IsPlaying());
}

} // namespace brigade
