#pragma once

#include "engine/draw/camera.h"
#include "engine/time/routine.h"
#include "game/data/room_records.h"

/// The entrance of the lobby: decides what the player sees first, and hears of invitations and of matches
/// that begin, whatever lobby screen is open.
class MainMenuUi : public Component {
public:
    static inline Ref<MainMenuUi> Instance;

    // Screens switch these off while they show a stage of their own, and on again. Calls are counted.
    void SetMainCameraVisible(bool visible);
    void SetDirectionalLightVisible(bool visible);
    void SetPostProcessingActive(bool active);

    /// With which skills the player goes into a match.
    static void ReportSkillLevels();

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

    Routine Enter();
    void ReportMatchesPerClass();
    void OnUserSettingChanged();

    void OnMatchStart(const MatchCountdownNews& countdown);

    void OnRoomInvitation(int key, int resultCode);
    Routine AskAbout(RoomInvitationNews invitation);

    void OnReconnected();
    void OfferRejoin();
    void RejoinMatch();
    void DeclineRejoin();
    void OnRejoinDeclined(int key, int resultCode);
    void OnRejoinReply(int key, int resultCode);
    void OnRejoinRoomInfo(int key, int resultCode);
    void OnTeamAssigned(int key, int resultCode);
    void GiveUpRejoin();
    void EndRejoin();
    void FailRejoin(int key, int resultCode);

    Ref<Camera> mainCamera;
    Ref<Object> directionalLight;
    Ref<Object> globalPostProcessing;

    float blur = 0;  // of the main camera, where the player wants it
    int mainCameraCounter = 0;
    std::optional<int> lightCounter;  // none until somebody asks
    Routine invitationRoutine;
    std::int64_t matchToRejoin = 0;
    Shared<RoomRecord> rejoinRoomInfo;
};
