#include "game/net/reply_handlers.h"

void ReplyHandlers::Add(int key, const NetworkMessageHandler& handler) {
    Own(lists_[key]).push_back(handler);
}

void ReplyHandlers::Remove(int key, const NetworkMessageHandler& handler) {
    const auto found = lists_.find(key);
    if (found == lists_.end()) return;
    auto& list = Own(found->second);
    const auto last = std::ranges::find(list.rbegin(), list.rend(), handler);
    if (last != list.rend()) list.erase(std::next(last).base());
}

void ReplyHandlers::Clear(int key) { lists_.erase(key); }
void ReplyHandlers::ClearAll() { lists_.clear(); }

void ReplyHandlers::Call(int key, int resultCode, const std::string& text) const {
    const auto found = lists_.find(key);
    if (found == lists_.end()) return;
    const auto current = found->second;
    for (const auto& handler : *current) Call(handler, key, resultCode, text);
}

void ReplyHandlers::Call(const NetworkMessageHandler& handler, int key, int resultCode,
                         const std::string& text) {
    try {
        handler(key, resultCode, text);
    } catch (...) {
        LogFailure(handler.Owner());
    }
}

ReplyHandlers::List& ReplyHandlers::Own(std::shared_ptr<List>& list) {
    if (!list || list.use_count() > 1) list = list ? std::make_shared<List>(*list) : std::make_shared<List>();
    return *list;
}
