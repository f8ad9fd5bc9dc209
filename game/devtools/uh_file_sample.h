#pragma once

#include "engine/time/routine.h"

/// Sends a file of this device to the developers' host.
class UHFileSample : public Component {
public:
    void UploadSample() { UploadFile(sampleFilePath); }

    std::string sampleFilePath;
    std::string host = "https://files.boltyard.example";

private:
    Routine UploadFile(std::string filePath);
};
