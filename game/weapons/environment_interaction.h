#pragma once

#include "engine/object/object.h"
#include "game/data/rcd.h"

class Collider;
class EnvironmentInteraction;

/// What a zone of the map changes. It is told in every physics step that it spends in a zone.
class IEnvironmentReceiver {
public:
    virtual ~IEnvironmentReceiver() = default;
    virtual void OnEnterEnvironment(const Ref<EnvironmentInteraction>& zone) = 0;  // deep enough in it
    virtual void OnExitEnvironment(const Ref<EnvironmentInteraction>& zone) = 0;
};

/// A zone of the map in which things go differently. It stands beside a collider that is a trigger.
class EnvironmentInteraction : public Component {
public:
    /// A shot comes into the zone here.
    virtual void OnProjectileEnter(Vec3 point) = 0;

    EnvironmentData Data{.SpeedScale = 1};  // nothing changes where the configuration lacks the zone
    Vec3 entryPoint;                        // where the last one came in: the surface

protected:
    EnvironmentInteraction(EnvironmentType type) : environmentType(type) {}
    void OnCreated() override;

private:
    const EnvironmentType environmentType;
};

class WaterInteract : public EnvironmentInteraction {
public:
    WaterInteract() : EnvironmentInteraction(EnvironmentType::Water) {}
    void OnProjectileEnter(Vec3 point) override;

private:
    void OnCreated() override;
    void OnEntered(const Ref<Collider>& visitor);
    void OnStayed(const Ref<Collider>& visitor);
    void OnLeft(const Ref<Collider>& visitor);
};
