#include "game/devtools/button_script.h"

#include "engine/content/scene.h"
#include "engine/data/format.h"

COMPONENT(ButtonScript, Click_Testscene1, Click_Testscene2, Click_Testscene3, Click_Testscene4,
          Click_Testscene5, Click_Testscene6)

void ButtonScript::Open(int number) { Scene::Load(Format("scenes/Testscene{0}.scene", number)); }
