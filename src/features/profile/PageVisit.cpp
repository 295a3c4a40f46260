/*
 * Saves the setting first, so it counts even if the address can't be opened.
 */
#include "features/profile/PageVisit.h"

#include "model/Settings.h"
#include "platform/Phone.h"

void visitPage(const char* setting, const std::string& address)
{
    settings.saveSetting(setting, true);
    if (phone.canOpenURL(address))
        phone.openURL(address);
}
