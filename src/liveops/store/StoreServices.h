/*
 * Creates the store's services, after those for player, account and rewards.
 */
#pragma once

class ApplicationContext;
class StartSteps;

void MakeStoreServices(ApplicationContext& context, StartSteps& steps);
