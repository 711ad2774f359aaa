#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/board/BackpackInventoryPopup.h"
#include "game/board/MergeItemInfoPopup.h"
#include "game/board/MergeItemUnlockBubble.h"
#include "game/board/MergePage.h"
#include "game/board/OutOfEnergyGiftPopup.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "ui/MainDialog.h"

LOOK_SAMPLE(MergeItemInfo, "UI/MergeItemInfoPopup",
            [](GlobalContext& context, const std::string&) { MergeItemInfoPopup::Show(context, "catch-4"); })
LOOK_SAMPLE(Backpack, "UI/InventoryBackpack/BackpackInventoryPopup", [](GlobalContext& context, const std::string&) {
    PlayerGameDataTO& gameData = *context.player->gameData;
    gameData.inventorySlotAmount = std::max(gameData.inventorySlotAmount, 6);
    for (const char* itemId : {"catch-4", "bloom-6", "tools-2"}) {
        gameData.inventoryMergeItems.Add(context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(0, 0));
    }
    for (const char* owned : {"PeaceShield", "LuckySpinGoldTicket", "RevengeWarrant"}) {
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, owned, 2);
    }
    const int32_t unlocked = std::as_const(context.Config().root)->inventoryConfig->landRequired;
    context.player->coreInfo->landProgress->landNumber = unlocked;
    context.rootUI->Open<BackpackInventoryPopup>();
})
LOOK_SAMPLE(OutOfEnergyGift, "UI/OutOfEnergyGiftPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<OutOfEnergyGiftPopup>(); })
LOOK_SAMPLE(UnlockBubble, "UI/Board/UnlockBubble", [](GlobalContext& context, const std::string& path) {
    MainDialog& main = *context.rootUI->GetMainDialog();
    main.SetPageImmediate(MainDialogPageType::Merge);
    MergeGrid& board = main.GetPage<MergePage>()->GetMergeGrid();
    auto crate = context.Config().GetMergeItemLevelById("crate-2")->CreateMergeItemTO(2, 5);
    crate->useNeedCooldown = true;
    context.mergeItemService->InitNewGeneratorInfo(*crate);
    context.mergeItemService->AddMergeItem(crate);
    Instantiate<MergeItemUnlockBubble>(*Templates::Find(path), &context.rootUI->DialogLayer())
        ->Show(board, *board.GetView(crate));
})
LOOK_SAMPLE(FullBoard, "UI/Pages/MergePage", [](GlobalContext& context, const std::string&) {
    MergeItemService& board = *context.mergeItemService;
    PlayerGameDataTO& gameData = *context.player->gameData;
    context.player->coreInfo->landProgress->landNumber = 20;
    gameData.mergeItems.clear();
    board.RefreshMergeItemGrid();
    const char* const itemIds[] = {"b-8", "tools-8", "garden-8", "catch-8", "light-8"};
    for (int i = 0; const auto cell = board.GetFirstEmptyPosition(); ++i) {
        board.AddMergeItem(context.Config().GetMergeItemLevelById(itemIds[i % 5])->CreateMergeItemTO(cell->x, cell->y));
    }
    for (int i = 0; i < 3; ++i) {
        gameData.crateHolder.Add(context.Config().GetMergeItemLevelById("crate-2")->CreateMergeItemTO(-1, -1));
    }
    board.RefreshMergeItemGrid();
    context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);
})
