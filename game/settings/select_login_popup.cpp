#include "game/settings/select_login_popup.h"

#include "engine/device/device.h"
#include "game/core/save_load_data.h"

COMPONENT(SelectLoginPopup, linkWithFacebookButton, linkWithGoogleButton, linkWithGameCenterButton,
          accountLink, Click_LinkFacebook, Click_LinkGoogle, Click_LinkGameCenter, Click_LinkApple)

void SelectLoginPopup::OnCreated() {
    const bool isIphone = Device::Platform() == DevicePlatform::Ios;
    linkWithGoogleButton->object->SetActive(!isIphone);
    linkWithGameCenterButton->object->SetActive(isIphone);
    const auto& data = SaveLoadData::Data;
    linkWithFacebookButton->interactable = data.LastFacebookId.empty();
    linkWithGoogleButton->interactable = data.LastGooglePlayId.empty();
    linkWithGameCenterButton->interactable = data.LastGameCenterId.empty();
}

void SelectLoginPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, onClosed, dim);
}

void SelectLoginPopup::Link(int loginType) {
    accountLink->Start(loginType, {this, &SelectLoginPopup::CloseWithClick});
}
