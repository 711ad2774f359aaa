#include "tests/model/Session.h"

#include <filesystem>

#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "net/AuditChange.h"

UI_TEMPLATE(ListeningServer)

void ListeningServer::QueueAuditChange(std::shared_ptr<IAuditChange> change) {
    audits.push_back(std::to_string(static_cast<int>(change->AuditType())) + " " +
                     protobuf::ToJson(*change->GetRequestBody()));
}

SessionTest::Folder::~Folder() {
    std::filesystem::remove_all(path);
}

SessionTest::SessionTest() {
    listener = Log::AddListener([](Log::Level level, std::string_view text) {
        if (level == Log::Error) ADD_FAILURE() << text;
    });
    server = &context.StartGameService<ListeningServer>();
    context.SetPlayerAndInitComponents(FromJson<PlayerTO>(R"({"playerId": "anna",
        "coreInfo": {"auditSeq": 41, "landProgress": {"landNumber": 5},
                     "currencies": [{"currencyTemplateId": "Spins", "amount": 2}]},
        "gameData": {}, "social": {}, "stats": {}})"),
                                       {});
}
SessionTest::~SessionTest() {
    Log::RemoveListener(listener);
}
