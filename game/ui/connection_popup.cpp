/*
 * Counts the enabled connection popups, so that the flag stays set until the last one is gone.
 */
#include "game/ui/connection_popup.h"

COMPONENT(ConnectionPopup)

void ConnectionPopup::OnEnabled() { isConnectionPopupShowing = ++activeCount > 0; }
void ConnectionPopup::OnDisabled() { isConnectionPopupShowing = --activeCount > 0; }
