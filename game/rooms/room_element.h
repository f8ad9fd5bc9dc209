#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/data/room_records.h"

/// A room in the list, and the way into it.
class RoomElement : public Component {
public:
    /// Only rooms of the practice modes on maps that are known here.
    static bool CanShow(const ListedRoomRecord& room);
    void SetRoomData(const Shared<ListedRoomRecord>& room);

    void Click_JoinRoom();

private:
    void ShowPlayers();
    void ShowState();

    // The row may show another room by the time of the answer.
    void AskForPassword(const Shared<ListedRoomRecord>& room);
    void JoinRoom(const Shared<ListedRoomRecord>& room, const std::string& password);
    void OnJoinRefused(const Shared<ListedRoomRecord>& room, int resultCode);

    Ref<Shape> background;
    std::vector<Paint> backgroundPaints;  // waiting, playing
    Ref<Shape> modePlate;
    Ref<Image> modeIcon;
    Ref<Text> roomIdText, hostNameText, mapNameText, playerCountText;
    Ref<Object> seats;              // one for each player who may come
    std::vector<Color> seatColors;  // free, taken
    Ref<Object> privateRoomIcon;
    Ref<Text> roomStatusText;
    Ref<Image> roomStatusIcon;
    std::vector<Shared<Texture>> roomStatusIconSprites;  // waiting, playing
    std::vector<Color> roomStatusColors;
    Ref<Object> joinRoomButton;

    /// The server's list holds it too, so that what a refusal tells of the room stays known.
    Shared<ListedRoomRecord> roomData;
};
