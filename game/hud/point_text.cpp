/*
 * Shows earned points for one second and then hands itself back to the MatchNews above it.
 */
#include "game/hud/point_text.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/hud/match_news.h"

COMPONENT(PointText, textMesh, colorGradientsPreset, icon, icons)

void PointText::Show(ScorePointType kind, int points) {
    object->SetActive(true);
    object->MoveLast();
    textMesh->gradient = colorGradientsPreset.at(static_cast<std::size_t>(kind));
    icon->sprite = icons.at(static_cast<std::size_t>(kind));
    textMesh->text = Format("+<size=150%>{0}</size>", points);
    // If it is shown again within that second, the earlier call would hide it too soon.
    CancelCalls(this);
    CallAfter(1, {this, &PointText::Hide});
}

void PointText::Hide() {
    object->SetActive(false);
    object->GetAbove<MatchNews>()->ReturnPointText(this);
}
