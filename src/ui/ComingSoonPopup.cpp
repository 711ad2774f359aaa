#include "ui/ComingSoonPopup.h"

#include "engine/ui/Button.h"

UI_TEMPLATE(ComingSoonPopup, confirmButton)

void ComingSoonPopup::OnCreated() {
    confirmButton->SetAction<&ComingSoonPopup::Close>(this);
}
