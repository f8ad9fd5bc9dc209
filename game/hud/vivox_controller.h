#pragma once

#include "engine/canvas/image.h"
#include "game/hud/vivox_player_detail_item.h"

/// The voices of the team during a match: whom the player hears, and the button that opens his microphone for
/// a while. Pairs of pictures are for on and off.
class VivoxController : public Component {
public:
    void Click_ShowSpeakerControl();
    void Click_CloseSpeakerControl();
    void Click_OnMySpeaker();
    void Click_OffMySpeaker();
    void Click_ShowPushToTalkCoolDown();

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

    void OnParticipantAdded(const Shared<ChatParticipant>& participant);
    void OnParticipantRemoved(const Shared<ChatParticipant>& participant);
    void RefreshPlayerRows();
    void OnPushToTalkProgress(float share);
    void ShowSpeaker();
    void ShowPanel(bool isOpen);
    void ShowAllSpeakers(bool isOn);

    Ref<Object> backGround;
    Ref<Image> speaker;
    Ref<Object> closeSpeaker;
    Ref<Image> micro;
    std::vector<Shared<Texture>> speakerImages, microImages;
    Ref<Object> speakerPlayerControl;
    Ref<Graphic> allSpeakerOn, eclipseSpeakerOn, allSpeakerOnText;
    Ref<Graphic> allSpeakerOff, eclipseSpeakerOff, allSpeakerOffText;
    Shared<Texture> pushTalk;
    Ref<Image> eclipse;  // its fill is what is left of the time to talk
    std::vector<Ref<VivoxPlayerDetailItem>> vivoxPlayerDetailItem;
    std::vector<Ref<Image>> speakerDetailItem;
    std::vector<Ref<Graphic>> iconDetailItem;
    std::vector<Shared<Texture>> speakerDetailItemImages;
    std::vector<Ref<Graphic>> nameText;
    std::vector<Color> colors;  // chosen, pale, usual
    Ref<Object> voicesUnavailable;

    static constexpr int MaxPlayerRows = 4;
    OrderedMap<std::string, Shared<ChatParticipant>> ParticipantsByName;
};
