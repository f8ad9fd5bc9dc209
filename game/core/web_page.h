#pragma once

#include <string>

/// Opens a page in the browser. Those without a host of their own, "terms.html", lie on the content host, in
/// the player's language.
void OpenWebPage(const std::string& page);
