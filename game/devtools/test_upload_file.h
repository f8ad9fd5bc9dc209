#pragma once

#include "engine/time/routine.h"

/// Sends a form to the developers' host once.
class TestUploadFile : public Component {
public:
    std::string host = "https://uploads.boltyard.example";

private:
    void OnStarted() override { UploadForm(); }
    Routine UploadForm();
};
