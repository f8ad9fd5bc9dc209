/*
 * Edits the account record directly in the database file, between a stop and a new start of the
 * server.
 */
#pragma once

#include "engine/data/json.h"
#include "server/account_store.h"
#include "tests/journeys/local_server.h"

/// Changes the only account of a server, which is stopped meanwhile.
template <class Change>
void ChangeAccount(LocalServer& server, const std::string& folder, const Change& change) {
    server.Kill();
    {
        // The block closes the database before the server opens it again.
        Database database(folder + "/accounts.db");
        AccountStore accounts(database);
        Account account;
        if (auto rows = database.Ask("SELECT record FROM accounts"); rows.Next())
            FromJson(rows.Text(0), account);
        // Saved under this id even when there was no row to read.
        account.Id = 1;
        change(account);
        accounts.Save(account);
    }
    server.Start();
}
