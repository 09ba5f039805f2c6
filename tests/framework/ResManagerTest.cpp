#include "framework/ResManager.h"
#include "platform/MainThread.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

std::string Text(const std::shared_ptr<TextAsset>& asset)
{
    return asset ? asset->Bytes() : "(none)";
}

} // namespace

TEST(ResManager, LoadsByAnySpellingOfThePath)
{
    PackedAssets assets;
    assets.Add("Data/@Db/res.bytes", "rows");
    assets.Add("Data/@Db/item.bytes", "items");
    assets.Add("UI/Icon.png", "picture");
    assets.Open();

    const auto icon = ResManager::Load<TextAsset>("Assets/ABResources/UI/Icon.png", ResLoaderType::Add);
    EXPECT_EQ(Text(icon), "picture");
    EXPECT_EQ(ResManager::Load<TextAsset>("ui/icon.png", ResLoaderType::Add), icon);
    EXPECT_EQ(ResManager::LoadAll<TextAsset>("data/@db/res.bytes", ResLoaderType::Add).size(), 2);
    EXPECT_EQ(ResManager::Load<BundleManifest>("ui/icon.png", ResLoaderType::Add), nullptr);
}

TEST(ResManager, GivesNothingWhenItCannotLoad)
{
    CapturedLog log;
    {
        PackedAssets assets;
        EXPECT_EQ(ResManager::Load<Asset>("ui/icon.png", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty()) << "not started yet is no failure";

        assets.Add("ui/icon.png", "picture");
        assets.Add("data/@db/res.bytes", "rows");
        assets.Open();
        EXPECT_EQ(ResManager::Load<Asset>("", ResLoaderType::Add), nullptr);
        EXPECT_EQ(ResManager::Load<Asset>("data/@db/missing.bytes", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty());

        for (const char* path : {"ui/missing.png", "ui/@odd"})
        {
            EXPECT_EQ(ResManager::Load<Asset>(path, ResLoaderType::Add), nullptr);
            EXPECT_TRUE(log.Has(LogLevel::Error, path));
        }

        Files::Write(assets.Folder() / "bundles/manifest", "damaged");
        EXPECT_THROW(ResManager::Instance()->Init(), std::runtime_error);
        log.lines.clear();
        EXPECT_EQ(ResManager::Load<Asset>("ui/icon.png", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty());
    }
}

} // namespace brigade
