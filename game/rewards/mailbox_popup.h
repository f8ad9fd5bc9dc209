#pragma once

#include "game/data/reward_records.h"

class MailboxPopup {
public:
    static void SetMailList(const std::vector<Shared<Data6>>&) {}
};
