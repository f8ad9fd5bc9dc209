/*
 * When created, gives the objects named in the model file their local position and rotation from
 * there, skipping names that it doesn't find.
 */
#include "engine/draw/node_places.h"

#include "engine/data/content_file.h"
#include "engine/model/mesh_data.h"

COMPONENT(NodePlaces, model)

void NodePlaces::OnCreated() {
    for (const auto& [name, position, rotation] : ReadPlaces(ContentPath(model))) {
        const auto place = object->Find(name);
        if (!place) continue;
        place->SetLocalPosition(position);
        place->SetLocalRotation(rotation);
    }
}
