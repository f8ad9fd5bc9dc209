#pragma once

#include "engine/object/object.h"

/// For buttons of developers, which players never see: each opens a scene to try something out,
/// scenes/Testscene1.scene to Testscene6.scene, or leads back to the lobby.
class ButtonScript : public Component {
public:
    void Click_Testscene1() { Open(1); }
    void Click_Testscene2() { Open(2); }
    void Click_Testscene3() { Open(3); }
    void Click_Testscene4() { Open(4); }
    void Click_Testscene5() { Open(5); }
    void Click_Testscene6() { Open(6); }
    void Click_Back();

private:
    void OnCreated() override;
    static void Open(int number);
};
