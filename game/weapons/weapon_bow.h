#pragma once

#include "game/weapons/launchers.h"

/// Between two shots the next arrow sits in the drawing hand, which also draws the string.
class WeaponBow : public Launcher {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) override;
    void ShowAmmoDemo() override { SetRopeHeld(true); }

    /// The drawing hand holds the next arrow on the string, or has let go of both.
    void SetRopeHeld(bool held);

protected:
    bool HasFreeShots() const override { return true; }
    void OnCreated() override;
    void ShowShot() override;
    void ShowLoaded() override { SetRopeHeld(true); }

private:
    void LateUpdate() override;

    Ref<Object> arrowDemo;
    Ref<Object> arrowDemoAnchor;  // the drawing hand
    Ref<Object> ropeCenter;       // where the string is drawn
    Ref<Object> ropeUpper, ropeLower;
    Vec3 ropeRest;
    bool isRopeHeld = false;
};
