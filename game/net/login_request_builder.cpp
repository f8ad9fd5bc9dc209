#include "game/net/login_request_builder.h"

#include "engine/data/json.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"

std::string LoginRequestBuilder::BuildLoginJson() {
    const auto& saved = SaveLoadData::Data;
    const Request50 request{
        .Ss = saved.SessionGetByLogin.empty() ? saved.SessionGetByConfig : saved.SessionGetByLogin,
        .Un = saved.LastUsername,
        .Pw = saved.LastPassword,
        .N = saved.LastCharacterNicknamePlay,
    };
    return ToJson(request);
}
