#pragma once

#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/data/match_records.h"

class IPlayerInGameplay;
using RoomPlayerRecord = struct Respond27;

/// Those who play with the local player: they come, move, change their team and leave as the server tells,
/// and the bots of this device.
class OtherPlayers : public Component {
public:
    /// Only the host moves bots. Those whose place the server has not told stay away.
    Routine AddBots();
    /// Some may have left while the connection was lost, and the local player may have died.
    void CatchUp();

private:
    void OnCreated() override;

    void OnPlayerInfo(int key, int result, const std::string& name);
    void OnPlayerJoined(const RoomPlayerRecord& player);
    /// He has got his data.
    static void TakePlayer(const std::string& name);
    void OnTeamChanged();
    void OnPlayerLeft(int key, int result, const std::string& name);
    /// The local player leaves the match by this.
    void RemovePlayer(const std::string& name, bool notify);

    void OnOtherPlayerMove(const OtherPlayerMovedNews& samples);
    Task<> TakeMoves(Shared<OtherPlayerMovedNews> samples);
    static void PassOn(const Ref<IPlayerInGameplay>& player, const Shared<OtherPlayerMovedNews>& samples);
};
