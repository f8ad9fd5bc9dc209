/*
 * Turns the class number, counted from 1, into a paint index, and keeps the present paint if none
 * fits.
 */
#include "game/characters/hero_face.h"

COMPONENT(HeroFace, ground, groundPaints, picture)

void HeroFace::Show(const CharacterRecord& hero) {
    const int look = hero.CID - 1;
    if (look >= 0 && look < std::ssize(groundPaints)) ground->paint = groundPaints[look];
    picture->Show(hero.AV ? hero.AV->SAI : 0);
}
