/*
 * Fires the weapons of the catalogue and checks that each hurts people and bots alike, and that
 * its rate of fire does not depend on the frame rate. Give builds a weapon and puts it into the
 * shooter's hands, Shoot fires it, and TakeAway removes it with its bullets. Damage runs through
 * all three and adds up what the reported hits take by the combat rules. Shooters, scene and pools
 * are shared by all weapons of a test, so one must be taken away before the next is given.
 */
#include "game/data/match_records.h"
#include "game/data/weapon_kinds.h"
#include "game/weapons/bullet.h"
#include "rules/catalogue.h"
#include "rules/combat.h"
#include "tests/game/weapons/arena_test.h"

/// Every weapon with the values that it has in the game.
class WeaponsOfTheTablesTest : public ArenaTest {
protected:
    WeaponsOfTheTablesTest() {
        player->IsHost = true;
        Gameplay::Current->ZoomState = CameraZoomState::Zoom;
    }

    Ref<CharacterWeaponInGameplay> Give(const ItemRecord& item, const Ref<StillPlayer>& shooter) {
        const auto look = GameData::ItemIconDatas.at(item.SIID);
        const auto loading = look->LoadPrefab();
        // The prefab is there only after a frame, which has no length here.
        RunFrames(1, 0);
        const auto weapon = Clone(look->Prefab)->Get<CharacterWeaponInGameplay>();
        const auto record = Share(item);
        // Stats are filed under PIID, so both are set before Initialize gets the record.
        record->PIID = item.SIID;
        NetworkManager::WeaponFireStatsById[record->PIID] = WeaponFireStats(*record);
        weapon->Initialize(shooter, record, 0);
        weapon->object->SetActive(true);
        shooter->CurrentWeapon = weapon;
        RunFrames(2, 0);
        return weapon;
    }

    static WeaponShot Shoot(const Ref<StillPlayer>& shooter, Vec3 target) {
        const bool isBot = shooter->kind == IPlayerInGameplay::KindBot;
        // A person's shot takes no target: it relies on the aim, which Damage sets beforehand.
        // Only bots use the position given here.
        return isBot ? shooter->CurrentWeapon->ShootBot(0, target) : shooter->CurrentWeapon->ShootLocal(0);
    }

    static void TakeAway(const Ref<CharacterWeaponInGameplay>& weapon) {
        weapon->object->DestroyNow();
        // Bullets lie in the scene and not below the weapon. One that stayed would be found by
        // Damage as the bullet of the next weapon.
        for (const auto& bullet : World::Scene().GetAllBelow<Bullet>()) bullet->object->DestroyNow();
        PoolManager::Reset();
    }

    /// The health that one shot at somebody in a good distance takes.
    int Damage(const ItemRecord& item, const Ref<StillPlayer>& shooter, const Ref<StillPlayer>& victim) {
        const auto weapon = Give(item, shooter);
        const bool isBlade = KindOf(item.SubItemType).attack == Attack::Blade;
        shooter->object->SetPosition({});
        victim->object->SetPosition({0, 0, isBlade ? 2.f : 8.f});
        // The ray starts behind the shooter, as if from a camera, and would hit his own body first
        // if he were not left out. Both must stand in their places before it is cast.
        Gameplay::Current->AimHit =
            Physics::CastRay({0, 1, -4.6f}, {0, 0, 1}, 50,
                             {.layers = MaskOf(MatchLayer::PlayerBody), .except = shooter->object});
        EXPECT_FALSE(Shoot(shooter, victim->CenterPosition()).directions.empty()) << NameOf(item.SubItemType);
        const float fuse = item.ET > 0 && shooter != self ? 2 : item.ET;  // only one's own goes by the item
        // Stops just before the fuse ends, so that the victim can be put beside the bullet. A fuse
        // of 2 seconds runs 1.9 here and ends within the 0.2 below; without a fuse the shot has
        // 0.7 in all.
        Run(fuse > 0 ? fuse - 0.1f : 0.5f);
        // Who does not run from a burning fuse is hurt.
        if (const auto bullet = World::Scene().GetBelow<Bullet>(); bullet && fuse > 0)
            victim->object->SetPosition(bullet->object->Position());
        Run(0.2f);

        int damage = 0;
        for (const auto& told : TakeTold()) {
            // Only these two keys are hits. Anything else becomes an empty request, which the
            // comparison of names then drops.
            const bool isHit = told.starts_with("110 ") || told.starts_with("1001 ");
            const auto hit =
                isHit ? FromJson<HitPlayerRequest>(told.substr(told.find(' '))) : HitPlayerRequest();
            if (hit.PA != victim->Nickname) continue;
            // Each hit is reckoned against the same full health, whatever the hits before it took.
            damage +=
                RollDamage(*weapon->Item, hit.D, Cover::None, {.health = 1000, .maxHealth = 1000}).amount;
        }
        TakeAway(weapon);
        return damage;
    }
};

TEST_F(WeaponsOfTheTablesTest, HurtPeopleAndBots) {
    const auto bot = AddPlayer("Bot", IPlayerInGameplay::KindBot, 2, {0, 0, 8});
    const Catalogue catalogue;
    std::set<SubItemType> kinds;
    for (const auto& [id, item] : catalogue.items) {
        // Comes first, since the kind and IsWeapon are read after it.
        item->Initialize();
        if (!item->IsWeapon) continue;
        kinds.insert(item->SubItemType);
        EXPECT_GT(Damage(*item, self, bot), 30) << NameOf(item->SubItemType) << " of a person";
        EXPECT_GT(Damage(*item, bot, self), 30) << NameOf(item->SubItemType) << " of a bot";
    }
    // Without this the test would also pass with an empty catalogue.
    EXPECT_GE(kinds.size(), 10u);
}

TEST_F(WeaponsOfTheTablesTest, ShootAsOftenOnSlowDevices) {
    const auto bot = AddPlayer("Bot", IPlayerInGameplay::KindBot, 2, {0, 0, 8});
    const Catalogue catalogue;
    std::set<SubItemType> kinds;
    for (const auto& [id, item] : catalogue.items) {
        item->Initialize();
        // One item of each kind is enough. The insertion comes last, so that only kinds which are
        // really tried are counted below.
        if (!item->IsWeapon || item->FS == 0 || !kinds.insert(item->SubItemType).second) continue;
        for (const auto& shooter : {self, bot}) {
            const auto weapon = Give(*item, shooter);
            for (const int framesPerSecond : {15, 24, 30, 60}) {
                constexpr int seconds = 6;
                const float frame = 1.f / static_cast<float>(framesPerSecond);
                // Lets the wait after the last shot of the previous frame rate run out.
                RunFrames(5);  // nobody has shot
                int shots = 0, second = 0;
                for (int i = 0; i < seconds * framesPerSecond; ++i) {
                    RunFrames(1, frame);
                    if (!weapon->CanShoot()) continue;
                    // Filled up before each shot, so that reloading never slows the count.
                    weapon->Ammo = 2;
                    Shoot(shooter, {0, 30, 30});
                    if (++shots == 2) second = i;
                }
                // With an FS of 0.5, six seconds allow 12 shots, give or take one. At 15 frames a
                // second a shot each 8 frames would give about 11; for short intervals such
                // rounding up would lose far more, so the remainder has to be carried over.
                EXPECT_NEAR(static_cast<float>(shots), seconds / item->FS, 1)
                    << NameOf(item->SubItemType) << " at " << framesPerSecond << " frames a second";
                // The idle time before the first shot must not bring the second one forward. With
                // an FS of 0.5 at 15 frames a second, it may come in frame 8 (0.53 seconds) but
                // not in frame 7 (0.47).
                EXPECT_GE(static_cast<float>(second) * frame, item->FS) << "nothing is made up for";
            }
            TakeAway(weapon);
        }
    }
    EXPECT_GE(kinds.size(), 7u);
}
