#pragma once

#include "engine/data/math.h"
#include "engine/data/type.h"
#include "game/data/bot_level_data.h"

ENUM(EnvironmentType, Normal, Water)

struct Vec2Int {
    int x = 0;
    int y = 0;
};

/// Aim assist for one kind of weapon.
struct AAD {
    SubItemType WT = {};                  // kind of weapon
    std::vector<float> D = {0, 0, 0, 0};  // metres: it works between the first and the last
    // How fast the aim turns: the second to those ahead, the third to the one who is aimed at
    std::vector<float> AAS = {0, 0.005f, 0.005f, 0.005f};
    float FT = 0.1f;  // unused
};

/// What a kind of ground does to those who walk on it.
struct EnvironmentData {
    EnvironmentType EnviromentType = {};
    bool IsDealDamage = false;
    float Damage = 0;
    bool IsSpeedChange = false;
    float SpeedScale = 0;
    float deepHeight = 0;
};

/// The gameplay configuration that the content host sends. What it leaves out has these values.
struct RCD {
    /// The entry of a table by kind of weapon, which begins with Region_Equipment; none counts as 0.
    template <class T>
    static T ForWeapon(const std::vector<T>& table, SubItemType weapon) {
        const auto index =
            static_cast<std::int64_t>(weapon) - static_cast<int>(SubItemType::Region_Equipment);
        return index >= 0 && index < std::ssize(table) ? table[index] : T();
    }

    // Start, downloads and logs
    std::string LCLT = "Localized/catalog.txt";
    std::vector<std::string> LDLT;  // localisation sheets
    std::string LCGD = "Data/catalog.txt";
    std::vector<std::string> LDGD;     // game tables, in the order of GameData
    int GTM = 16;                      // tips of the loading screen
    float LGT = 5;                     // seconds that they stay at least
    float WTTRSK = 11;                 // seconds between two handshakes
    float LTO = 10;                    // seconds that a sign-in may take
    int RNLM = 500;                    // lines of the network log
    std::string SUXL;                  // where network logs are sent
    std::string UST;                   // domain of the test server
    std::int64_t LNGSFA = 10'000'000;  // from here on amounts are abbreviated
    double MTSUSTS = 10;               // seconds between two uploads of the settings
    bool UNS = true;                   // unused

    // Connection and rooms
    bool IAPU = true;   // the server hears why a player leaves
    float TTRMI = 5;    // seconds for which a missing room is not believed
    int TARLR = 60;     // seconds between two refreshes of the room list
    float TRGMD = 300;  // and of the lobby
    float MTNTM = 30;   // seconds without input until a player counts as idle
    bool IKA = true;    // he is warned
    float TAPS = 10;    // seconds of the warning

    // Rules and scores: team fight
    int MTDSM = 30;  // kills that win
    int MTDSW = 5;   // missing kills at which the HUD warns
    // Zone capture
    int MCSM = 1500;   // points that players read when it is won
    int MCSW = 150;    // missing points at which the HUD warns
    int SCZF = 1;      // what a zone without its team loses in a tick
    int TNCZIS = 3;    // seconds that one player needs to take it
    int TNCZ = 180;    // progress of a zone that is taken
    int THCZTW = 150;  // tickets of a team at the start; whoever has none left has won
    // Flag capture
    int MOSM = 1500;    // points that players read when it is won
    int MOSW = 150;     // missing points at which the HUD warns
    int TNOPZ = 100;    // progress of a flag that is taken
    int NZCO = 4;       // zones
    int THOZTW = 1500;  // points that win
    // All modes
    int GLRFB = 20000;  // gold that a day can bring
    int NPPTL = 5;      // players of a team
    float CRT = 5;      // seconds until a dead player returns
    int DCRT = 2;       // seconds before they are counted
    float SCD = 1.6f;   // seconds between two rolls
    float WCDWTD = 1;   // seconds without wings after a hit
    int ECDI = 0;       // experience up to which a character is deleted at once
    int CDC = 10;       // seconds until a character is deleted

    // Movement
    float JI = 4.5f;              // jump
    float JTRAF = 0.5f;           // a blast throws who jumped so many seconds ago less high
    float MDYCJBE = 0.3f;         // metres below a player from which a blast no longer throws him
    float CJAJBE = 1.5f;          // seconds between two jumps
    float BEPBR = 3.5f;           // push of an explosion: distance
    float BEPBS = 0.5f;           // upward share
    float UFF = 0.5f;             // seconds without wings after a push
    float DTSMDTS = 0.1f;         // seconds between two movement batches
    float DTSMDTSWO = 0.5f;       // without movement
    float SRWRASD = 1;            // walking while aiming, as a share of the speed
    float SRWRASS = 1;            // with a shield
    float SRWRASK = 1;            // with a knife
    Vec3 SLAB = {0, 8, 8};        // angles of a shield at rest
    Vec4 SSP = {10, 30, 10, 30};  // its tilt: least, most; the others are unused
    float SRT = 1;                // seconds until it is at rest again
    float MTE = 10;               // unused
    float MGS = 5;                // gallop speed
    float LPRSV = 0.5f;           // loudness of the player's own steps
    float OPRSV = 1;              // and of those of others
    int IT = 6000;                // milliseconds of the spawn protection look
    float STR = 4;                // metres that the blow of a dash reaches
    std::vector<EnvironmentData> ED = {{.EnviromentType = EnvironmentType::Water,
                                        .IsSpeedChange = true,
                                        .SpeedScale = 0.5f,
                                        .deepHeight = 0.2f}};

    // Weapons, aiming and camera
    float GART = 1.5f;                            // seconds until the next grenade
    float BART = 1.5f;                            // arrow
    float RART = 2;                               // rocket
    float GTS = 7.5f;                             // metres of a gunner's dash
    float GTF = 15;                               // how fast that throws others
    float GTFA = 75;                              // and at which angle
    std::vector<float> CRS = {3.7f, 3.1f, 4.2f};  // metres a second, by class
    // Milliseconds that it takes to draw a weapon
    std::vector<int> TLFCW = {0, 200,  533, 200, 467, 400,  500,  0,   0,
                              0, 1000, 600, 150, 367, 1000, 1000, 1000};
    // Metres that bots keep away from their enemies with a weapon
    std::vector<float> BKDFW = {0, 30, 60, 30, 0, 8, 0, 0, 0, 0, 0, 30, 30, 0, 0, 0, 0};
    // Ramps go from x to y between z and w seconds
    Vec4 RUTS = {0.5f, 0.35f, 0, 1};  // how fast a rocket flies
    Vec4 RRCPB = {0.7f, 0.3f, 0, 1};  // its radius
    float BUTS = 1;                   // how fast an arrow flies
    float RBCPB = 0.3f;               // its radius
    float GUTS = 1;                   // how fast a grenade flies
    float MRDS = 4;                   // metres that a snare is thrown
    std::vector<::AAD> AAD = {{SubItemType::Region_Equipment},
                              {SubItemType::SMG},
                              {SubItemType::Shotgun},
                              {SubItemType::Machinegun},
                              {SubItemType::Sniper},
                              {SubItemType::Pistol},
                              {SubItemType::Bow},
                              {SubItemType::Rpg},
                              {SubItemType::Grenade}};
    float TCASWEOMR = 1;  // seconds for which it goes on without a target
    float PRCSSL = 0;     // share of a hidden enemy's range in which he is noticed
    // Automatic fire: delay and timing
    float TSDAS = 0.1f;       // seconds from the target to the shot: scopes
    Vec2 SSASS = {2, 0.01f};  // how far beside the target counts as aimed, near and far
    float TRDAS = 0.1f;       // rockets and grenades
    Vec2 SSASR = {0.5f, 0.25f};
    float TBDAS = 0.1f;  // bows
    Vec2 SSASB = {1.5f, 0.5f};
    float ARSAAS = 4;                            // metres that shotguns shoot beyond their range
    float CRST = 0.2f;                           // how fast one turns in a dash; 0: as always
    std::vector<float> CFZR = {45, -1, 15, 35};  // fields of view: normal, aiming, scope
    float ZSIOT = 1;                             // seconds from normal to aiming
    int MRABAAS = 45;                            // metres that arcs reach
    static constexpr int MRAB = 45;
    /// The largest scale of a preview; kinds that are missing have none.
    OrderedMap<SubItemType, float> IPSMWR = {{SubItemType::SMG, 2},
                                             {SubItemType::Sniper, 2},
                                             {SubItemType::Machinegun, 2},
                                             {SubItemType::Shotgun, 2},
                                             {SubItemType::Pistol, 2},
                                             {SubItemType::Knife, 2},
                                             {SubItemType::Grenade, 2},
                                             {SubItemType::Rpg, 2},
                                             {SubItemType::Bow, 2},
                                             {SubItemType::Shield, 2},
                                             {SubItemType::Grenade_Launcher, 2},
                                             {SubItemType::Sprayer, 2},
                                             {SubItemType::Crossbow, 2},
                                             {SubItemType::Ring, 2},
                                             {SubItemType::Wing, 2},
                                             {SubItemType::Gem_0, 2},
                                             {SubItemType::Gem_Red, 2},
                                             {SubItemType::Gem_Yellow, 2},
                                             {SubItemType::Gem_Green, 2},
                                             {SubItemType::Gem_Blue, 2},
                                             {SubItemType::Gem_Ultimate, 2}};
    std::string IPSMWRS;  // the same as the host sends it

    // Bots
    std::vector<BotLevelData> BLD = std::vector<BotLevelData>(10);  // for every five levels of the player
    float BPBBSW = -5;                                              // unused, as the next two
    Vec2 BPBBT = {2, 3};
    Vec2 BPBBE = {2, 3};

    // Characters and items; most costs go by the grade
    std::vector<int> SPUC = {0, 5, 10, 20, 50};    // skill points for the next level of a skill
    int LDBSMAM = 2;                               // levels between the best and the worst skill
    std::vector<int> LUSGS = {5, 10, 15, 20, 25};  // levels that open the gem sockets
    // Levels that open a feature
    int LOFEWR = 5;  // enhancing
    int LOFSG = 5;   // gems in sockets
    int LOFCG = 8;   // combining gems
    int LOFSI = 10;  // sharing items
    int LOFRI = 5;   // taking shared items
    int LOFCS = 1;   // skills
    int LOFS = 1;    // unused, as the next three
    int LOFAR = 4;
    int LOFA = 10;
    int LOFF = 5;
    int NSPD = 5;                                               // items shared in a day
    std::vector<int> SIC = {0, 0, 1000, 2000, 5000, 10000};     // sharing an item
    std::vector<int> GEC = {0, 1000, 2000, 4000, 8000, 16000};  // putting a gem in
    std::vector<int> RGEC = {0, 5, 10, 20, 50, 100};            // taking it out, in gems
    std::vector<int> GCC = {0, 0, 5000, 20000, 60000};          // combining gems
    std::vector<int> EBGI = {0, 0, 100, 300, 900, 3600};        // enhancement points of a material
    std::vector<int> EIC = {0, 0, 500, 1000, 2500, 8000};       // and its price

    // Lobby
    bool EFR = true;                          // rankings
    bool EFRACE = true;                       // race
    bool EFML = true;                         // offers
    bool EFMS = true;                         // seasonal offers
    bool EFGT = false;                        // gems are for sale
    bool EFBCG = true;                        // gunners dash with a blow instead of a run
    std::vector<int> LSMC = {5, 10, 11, 12};  // the last level of each band of players
    std::vector<int> NPFL = {4, 5, 6, 8};     // offers that each band is shown
    bool ISMAM = true;                        // unused, as the next two
    bool LSM = true;
    int NTSD = 10;
    float MTEEGC = 3;        // wrong gift codes
    float TLEGC = 10;        // seconds that they lock the input
    float PTTT = 5;          // seconds that one may speak
    Vec2Int VV = {-50, 10};  // loudness of voices, from and to
};
