#include "devtools/gallery/ContactSheet.h"

#include <set>
#include <sstream>

#include "engine/ui/Widgets.h"

UI_TEMPLATE(ContactSheetPicture, picture, nameText)
UI_TEMPLATE(ContactSheet, sheets, cells, pictureTemplate)

void ContactSheetPicture::Show(const std::string& sheet, const std::string& name) {
    picture->SetSprite(Sprites::Find(sheet, name));
    nameText->SetText(name);
}

void ContactSheet::OnCreated() {
    const std::vector<std::string> all = Sprites::Names();
    const std::set<std::string> names(all.begin(), all.end());
    std::istringstream wanted(sheets);
    for (std::string sheet; std::getline(wanted, sheet, ',');) {
        for (const std::string& name : names) {
            if (Sprites::Find(sheet, name)) pictureTemplate.Instantiate(cells.get())->Show(sheet, name);
        }
    }
}
