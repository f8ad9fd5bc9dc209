#pragma once

#include "engine/log/log.h"
#include "game/net/network_manager.h"

// How the parsers of the messages are made; each topic has a source file with its own.

template <class Record>
void NetworkManager::TakeStep(const Step<Record>& step, When when, Record& record, int key) {
    if (!step || (record.EC != 0 && when == When::Succeeded)) return;
    try {
        step(record);
    } catch (...) {
        LogException("message " + std::to_string(key));
    }
}

template <class Request, class Record>
void NetworkManager::Parse(MessageKey<Request, Record> key, Step<Record> step, When when,
                           std::type_identity_t<std::string Record::*> text) {
    Receive(key, [this, step, when, text](int key, const std::string& json) {
        auto record = FromJson<Record>(json);
        TakeStep(step, when, record, key);
        Answer(key, record.EC, json, text ? record.*text : json);
    });
}

template <class Request, class Record>
void NetworkManager::Keep(MessageKey<Request, Record> key, Shared<Record> SessionData::*slot,
                          Step<Record> step, When when) {
    Receive(key, [this, slot, step, when](int key, const std::string& json) {
        const auto record = Share(FromJson<Record>(json));
        this->*slot = record;
        TakeStep(step, when, *record, key);
        Answer(key, record->EC, json);
    });
}

// A handler may cause another message of this kind, which then gives the slot back.
template <class Request, class Record>
void NetworkManager::Lend(MessageKey<Request, Record> key, Shared<Record> SessionData::*slot,
                          Step<Record> step, When when) {
    Receive(key, [this, slot, step, when](int key, const std::string& json) {
        const auto record = Share(FromJson<Record>(json));
        const auto outer = std::exchange(this->*slot, record);
        TakeStep(step, when, *record, key);
        Answer(key, record->EC, json);
        this->*slot = outer;
    });
}
