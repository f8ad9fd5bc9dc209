#pragma once

#include "engine/object/object.h"

/// Puts objects directly below its own where the nodes of a model lie that bear their names: a muzzle, a
/// hand.
class NodePlaces : public Component {
public:
    std::string model;  // a glTF file below content/

private:
    void OnCreated() override;
};
