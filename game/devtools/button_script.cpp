#include "game/devtools/button_script.h"

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/format.h"
#include "game/startup/change_scene_manager.h"

COMPONENT(ButtonScript, Click_Testscene1, Click_Testscene2, Click_Testscene3, Click_Testscene4,
          Click_Testscene5, Click_Testscene6, Click_Back)

// A match would not survive it either.
void ButtonScript::OnCreated() {
    const bool isInMatch = ChangeSceneManager::CurrentSceneType == SceneType::Gameplay;
    object->SetActive(Application::isForDevelopers && !isInMatch);
}

void ButtonScript::Open(int number) { Scene::Load(Format("scenes/Testscene{0}.scene", number)); }

// Without a lobby the scene was all there is.
void ButtonScript::Click_Back() {
    ChangeSceneManager::Instance ? ChangeSceneManager::Instance->GoToMainMenu() : Application::Quit();
}
