#include "ui/widgets/lists/ListStates.h"

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(ListStates, rows, waiting, none, failed, tryAgainButton)

void ListStates::OnCreated() {
    if (tryAgainButton) tryAgainButton.get()->SetAction<&ListStates::OnTryAgainClicked>(this);
    ShowWaiting();
}

void ListStates::Show(const Object* shown) {
    for (Object* part : {rows.get(), waiting.get(), none.get(), failed.get()}) {
        if (part) part->SetActive(part == shown);
    }
}

void ListStates::ShowWaiting() {
    Show(waiting.get());
}
void ListStates::ShowRows(int count) {
    Show(count > 0 ? rows.get() : none.get());
}
void ListStates::ShowFailed(Action tryAgain) {
    onTryAgain = std::move(tryAgain);
    Show(failed.get());
}

void ListStates::OnTryAgainClicked() {
    ShowWaiting();
    onTryAgain();
}
