/*
 * Declares a popup whose four click methods differ only in the login type they pass to Link. A
 * click on the background closes it without a link.
 */
#pragma once

#include "engine/canvas/button.h"
#include "game/data/sign_in_records.h"
#include "game/settings/account_link.h"
#include "game/ui/game_popup.h"

/// Lets the player choose the service to link his account with.
class SelectLoginPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override { CloseWithClick(); }

    void Click_LinkFacebook() { Link(NetworkKey::LoginFacebook); }
    void Click_LinkGoogle() { Link(NetworkKey::LoginGoogle); }
    void Click_LinkGameCenter() { Link(NetworkKey::LoginGameCenter); }
    void Click_LinkApple() { Link(NetworkKey::LoginApple); }

private:
    void OnCreated() override;
    void Link(int loginType);

    // Show pairs each button with its login type, and the pairs must agree with the click methods
    // above.
    Ref<Button> linkWithFacebookButton;
    Ref<Button> linkWithGoogleButton;
    Ref<Button> linkWithGameCenterButton;
    Ref<Button> linkWithAppleButton;
    Ref<AccountLink> accountLink;
};
