#pragma once

#include "game/data/match_records.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"

class MachineHeal;

/// What a device tells the server of its hits. The server decides what they do.
class HitReports {
public:
    /// The person at this device tells of its own hits, the host of the room of those of the bots.
    static bool AreSentFor(const IPlayerInGameplay& shooter);

    /// Nobody answers, and what is lost is not repeated.
    template <class Request>
    static void Send(MessageKey<Request, void> key, const Request& record) {
        if (const auto session = NetworkManager::Instance) session->SendDataToServer(key, record, {}, 5, 1);
    }

    /// Fills in who was hit and who has shot, and sends it.
    static void TellPlayerHit(const IPlayerInGameplay& shooter, const IPlayerInGameplay& victim,
                              HitPlayerRequest hit);
    /// Only the person at this device damages machines, and only those of the other team.
    static void TellMachineHit(const IPlayerInGameplay& shooter, const MachineHeal& machine, int weapon,
                               int bulletId, Vec3 point);
    /// What an enemy has placed. The device of its owner may see the shot miss.
    static void TellThingHit(const std::string& owner, int weapon, int bulletId, Vec3 point);
    /// A shot that a shield has stopped, or an arrow that sticks in something.
    static void TellStopped(int bulletId, const std::string& point, const std::string& owner,
                            std::uint8_t part);

    /// What to tell of an enemy, by what lies between the blast and him.
    struct Cover {
        HitKind none, shield, ground;
    };
    struct Explosion {
        Vec3 center;
        float radius;
        int weapon = 0;
        int bulletId = -1;
        Cover cover{HitKind::Plain, HitKind::BehindShield, HitKind::BehindGround};
        bool reachesMachines = true;
    };
    /// Tells of all that the explosion reaches, and throws the person at this device back.
    static void TellExplosion(const IPlayerInGameplay& shooter, const Explosion& explosion);
};
