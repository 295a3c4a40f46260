#include "core/Constants.h"

#include "base/Log.h"
#include "platform/Platform.h"

GameConstants::GameConstants() : Identity(platform.settings, globalPlace<BuildConfiguration>.object)
{
    log3("API Chat Host:", API_Chat_Host);
}

std::string GameConstants::deviceSpecificFilePostfix() const
{
    return deviceHeightSpecificFilePostfix() + "x" + deviceWidthSpecificFilePostfix();
}

std::string GameConstants::deviceWidthSpecificFilePostfix() const
{
    return toText(platform.device.contentSize().width);
}

std::string GameConstants::deviceHeightSpecificFilePostfix() const
{
    return toText(platform.device.contentSize().height);
}
