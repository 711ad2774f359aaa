#include "devtools/LookSamples.h"
#include "shop/NoGemsPopup.h"

LOOK_SAMPLE(NoGems, "UI/Shop/NoGemsPopup",
            [](GlobalContext& context, const std::string&) { NoGemsPopup::Show(context); })
