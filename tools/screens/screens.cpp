// Writes pictures of every popup, in every language and on two screens:
//     screens out/screens [ConfirmPopup ...]

#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/match/gameplay_controller.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/input_popup.h"
#include "game/ui/tab_group.h"
#include "game/ui/ui_manager.h"

namespace {

const std::string question = "Your heroes are safe: everything is saved with this account.";
const std::map<std::string, Any> records = {
    {"ConfirmPopup", ConfirmPopupData{.content = question, .showCancelButton = true}},
    {"ConfirmDeletePopup",
     ConfirmDeletePopupData{.title = "Delete the hero?", .content = question, .confirmName = "Fox"}},
    {"ConfirmMonetizationPopup", ConfirmMonetizationPopupData{.content = question}},
    {"ConfirmUpgradeSkillPopup", ConfirmUpgradeSkillPopupData("Upgrade?", question, true, {}, true, {})},
    {"InputPopup", InputPopupData{.title = "Password", .content = "This room has a password."}},
};

void RunFrames(int count) {
    while (count--) {
        Window::ReadEvents();
        Application::RunFrame(1 / 60.f);
    }
}

void WritePicture(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << RenderTarget::ReadWindow().ToPng();
}

void Speak(LanguageType language) {
    LocalizeSystem::ReadContentSheets();
    SaveLoadData::Data.CurrentLanguageType = language;
    LocalizeSystem::ApplyLanguage();
}

// Whose lobby it is.
Shared<Data2> MakePlayer() {
    const auto player = Share<Data2>();
    player->N = "RiverFox";
    player->CID = 2;
    player->CurrentCharacterLevel = 12;
    player->CurrentExp = 6;
    player->TargetExpNextLevel = 10;
    player->G = 128450;
    player->VarnokStarPoint = 100;
    player->AV->SAI = 100003;
    player->WE = {std::make_shared<Data3>(1, std::uint8_t(0), 1, 1, 2, 0, "")};
    player->WE[0]->IsWeapon = true;
    player->WE[0]->PK = 1;
    return player;
}

void WriteAll(const std::filesystem::path& folder, const std::set<std::string>& wanted) {
    Scene::Load("ui/Interface.prefab");
    RunFrames(1);
    Object::Create("Session")->Add<NetworkManager>();
    BuildFromFile("lobby/Portraits.prefab", World::Scene());
    RunFrames(5);
    ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
    GameplayController::State = GameplayState::Playing;  // or the popups of a match close at once
    for (const auto& file : std::filesystem::directory_iterator("content/Popups")) {
        const auto name = file.path().stem().string();
        if (!wanted.empty() && !wanted.contains(name)) continue;
        const auto parent = UiManager::Instance->object->Find("Popups");
        BuildFromFile("Popups/" + name + ".prefab", *parent);
        const auto popup = parent->Find(name)->Get<GamePopup>();
        const auto record = records.find(name);
        popup->Show(true, record == records.end() ? nullptr : record->second, {}, true);
        RunFrames(40);
        WritePicture(folder / (name + ".png"));
        const auto tabs = popup->object->Find("Tabs");
        for (int i = 1; tabs && i < tabs->ChildCount(); ++i) {
            tabs->Get<TabGroup>()->SelectTab(i, true);
            RunFrames(10);
            WritePicture(folder / Join(name, " ", tabs->Child(i)->name, ".png"));
        }
        popup->GamePopup::Hide(nullptr);
        popup->object->Destroy();
    }
}

}  // namespace

int main(int count, char** arguments) try {
    const std::filesystem::path folder = count > 1 ? arguments[1] : "out/screens";
    const std::set<std::string> wanted(arguments + std::min(count, 2), arguments + count);
    GameData::LoadAssets();
    for (const auto& table : GameData::DownloadedTables) table.parse(PublishedTable(table.file));
    RenderQuality::current = RenderQuality::levels[3];
    NetworkManager::PlayerData = MakePlayer();
    GameManager::GemBalance = 1260;
    ReconnectPopup::IsReconnecting = true;  // there is no server to miss
    for (const auto& [width, height] : {std::pair(1920, 1080), {1024, 768}}) {
        Window::Open("Screens", width, height);
        for (const auto language : {LanguageType::English, LanguageType::Vietnamese, LanguageType::Thailand,
                                    LanguageType::Indonesia}) {
            Speak(language);
            WriteAll(folder / (std::to_string(width) + std::string(NameOf(language))), wanted);
        }
        Window::Close();
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
