#pragma once

/// Says where the last goods are if they did not fit.
void TellOfFullInventory();
