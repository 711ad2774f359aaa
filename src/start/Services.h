// The service context as the program has it: all services when the game starts, a few more once a player has logged in.
#pragma once

#include <set>

#include "app/GlobalContext.h"

struct GameConfigHolder;

class Services final : public GlobalContext {
    UI_COMPONENT(Services, GlobalContext)
public:
    void StartMockGameNet() override;
    void SetPlayerAndInitComponents(Shared<PlayerTO> record, Action onComplete) override;
    void CacheAssets(Ref<LoginDialogBase> loginDialog, Action onCompleted) override;
    Purchaser& purchaser() override;

protected:
    void OnCreated() override;

private:
    Routine CacheAssets_Routine(Ref<LoginDialogBase> loginDialog, Action onCompleted);
    Routine CacheAssetsAfterInit_Routine(Action onCompleted);
    void TellFailure(std::string failure);
    bool IsOffline() const;
    void ChooseAdverts();
    void DownloadConfigFromServer(std::shared_ptr<GameConfigHolder> gameConfigHolder);

    Service<Purchaser> store;
    std::set<std::string> toldFailures;
};
