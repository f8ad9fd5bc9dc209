#include "game/devtools/test_upload_file.h"

#include "engine/log/log.h"
#include "engine/net/http.h"

COMPONENT(TestUploadFile, host)

Routine TestUploadFile::UploadForm() {
    const auto sending =
        Http::Upload(host + "/Test", {{.name = "", .value = "field1=foo&field2=bar"},
                                      {.name = "", .value = "my file data", .fileName = "myfile.txt"}});
    const auto reply = co_await sending;
    LogInfo(reply.Succeeded() ? "Form upload complete!" : reply.error);
}
