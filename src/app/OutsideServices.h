#pragma once

// Starts the phone's analytics and push services for the player who has just been loaded.
void startOutsideServices();
