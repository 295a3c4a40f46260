#include "features/profile/PageVisit.h"

#include "model/Player.h"
#include "platform/Phone.h"

void visitPage(const char* setting, const std::string& address)
{
    mainPlayer.saveSetting(setting, true);
    if (phone.canOpenURL(address))
        phone.openURL(address);
}
