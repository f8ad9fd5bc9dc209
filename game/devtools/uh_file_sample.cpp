#include "game/devtools/uh_file_sample.h"

#include <filesystem>

#include "engine/data/format.h"
#include "engine/data/random.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/storage/file.h"

COMPONENT(UHFileSample, sampleFilePath, host, UploadSample)

Routine UHFileSample::UploadFile(std::string filePath) {
    const std::filesystem::path path(filePath);
    if (!std::filesystem::is_regular_file(path)) throw std::runtime_error("there is no file " + filePath);
    const auto name = Format("{0} - {1}", Random::Between(0, 10), path.filename().string());
    const auto sending = Http::Upload(host + "/Upload.php",
                                      {{.name = "myimage", .value = ReadFile(filePath), .fileName = name}});
    const auto reply = co_await sending;
    reply.Succeeded() ? LogInfo("File uploaded successfully! File link: " + reply.body)
                      : LogError("Error uploading file: " + reply.error);
}
