#include "game/cards/ReceivedCardDialog.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Join.h"
#include "engine/motion/Tweens.h"
#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardRevealAnimator.h"
#include "model/PlayerCurrencyService.h"

UI_TEMPLATE(ReceivedCardDialog, animator, subtitleText, closeButton, cardGrid)
UI_CALLS(ReceivedCardDialog, CloseImmediate)
UI_TRIGGERS(ReceivedCardDialog, animator, {"Close", {"CloseImmediate"}})

void ReceivedCardDialog::Init(const CurrencyList& received) {
    const Object* prefab = globalContext->prefabPool->LoadPrefab(GameConfigConstants::CardRevealAnimatorPath);
    std::vector<std::string> names;
    for (const CurrencyAmount& amount : received) {
        const CurrencyTemplate* card = globalContext->Config().GetCurrencyById(amount.currencyTemplateId);
        if (!card || !prefab) continue;
        for (int64_t i = 0; i < amount.amount; ++i) {
            auto* shown = Instantiate<CardRevealAnimator>(*prefab, cardGrid.get());
            shown->InitDependencies(*globalContext);
            shown->SetCard(*card);
            cards.push_back(shown);
        }
        names.push_back(Translate(card->id));
    }
    constexpr float kRowsWithRoom = 2.2f, kLargest = 1.8f;
    const size_t columns = std::clamp<size_t>(cards.size(), 1, 3), rows = std::max<size_t>((cards.size() + 2) / 3, 1);
    cardGrid->SetScale(std::min({kLargest, 3 / static_cast<float>(columns), kRowsWithRoom / static_cast<float>(rows)}));
    subtitleText->SetText(Translate("ReceivedCardDialog_CardsFormat", Join(names)));
    Tweens::Alpha(*subtitleText->object, 0, 0);  // the names come once all cards have turned over
    closeButton->SetAction<&ReceivedCardDialog::Close>(this);
    AllowClose(false);
    StartRoutine(RevealCardsAfterDelay(0.5f, 0.2f));
}

void ReceivedCardDialog::AllowClose(bool allowed) {
    closeButton->SetInteractable(allowed);
}

Routine ReceivedCardDialog::RevealCardsAfterDelay(float startDelay, float betweenCardDelay) {
    co_await Wait{startDelay};
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Reveal({}, {});
        co_await Wait{betweenCardDelay};
    }
    Tweens::Alpha(*subtitleText->object, 1, 0.2f);
    AllowClose(true);
}

void ReceivedCardDialog::Close() {
    if (isClosing()) return;
    closing = true;
    animator->SetTrigger("Close");
    onClose();
}
