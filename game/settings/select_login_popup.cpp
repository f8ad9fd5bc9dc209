/*
 * Offers the services that fit the device and starts a link with the one clicked. OnCreated
 * settles which buttons exist for the platform, while Show decides anew at each opening which of
 * them can be pressed. Link hands the choice to AccountLink and closes the popup through its
 * callback.
 */
#include "game/settings/select_login_popup.h"

#include "engine/device/device.h"
#include "game/startup/authentication_service_manager.h"

COMPONENT(SelectLoginPopup, linkWithFacebookButton, linkWithGoogleButton, linkWithGameCenterButton,
          linkWithAppleButton, accountLink, Click_LinkFacebook, Click_LinkGoogle, Click_LinkGameCenter,
          Click_LinkApple)

void SelectLoginPopup::OnCreated() {
    const bool isIphone = Device::Platform() == DevicePlatform::Ios;
    linkWithGoogleButton->object->SetActive(!isIphone);
    linkWithGameCenterButton->object->SetActive(isIphone);
    linkWithAppleButton->object->SetActive(isIphone);  // as where one signs in
}

void SelectLoginPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // The wish to hide the previous popup is ignored: false is passed on in any case.
    GamePopup::Show(false, data, onClosed, dim);
    const std::pair<Ref<Button>, int> services[] = {{linkWithFacebookButton, NetworkKey::LoginFacebook},
                                                    {linkWithGoogleButton, NetworkKey::LoginGoogle},
                                                    {linkWithGameCenterButton, NetworkKey::LoginGameCenter},
                                                    {linkWithAppleButton, NetworkKey::LoginApple}};
    // A service with a recorded id cannot be pressed again; its button stays visible.
    for (const auto& [button, service] : services)
        button->interactable = AuthenticationServiceManager::LinkedId(service).empty();
}

void SelectLoginPopup::Link(int loginType) {
    // AccountLink calls back only on success, so after a failure the popup stays open for another
    // try.
    accountLink->Start(loginType, {this, &SelectLoginPopup::CloseWithClick});
}
