/*
 * Declares the setup of the ads services; references need just forward declarations.
 */
#pragma once

class ApplicationContext;
class StartSteps;

void MakeAdsServices(ApplicationContext& context, StartSteps& steps);
