// How the build environment is written. A header of its own, as only code that reads or checks one needs it.
#pragma once

#include <nlohmann/json.hpp>

#include "app/EnvBuildConfig.h"

// Fields that the resource leaves out keep their values from the header.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(NetworkConfig, host, backupHost, port, useSsl, frameLengthSize,
                                                inBufferSize, maxUdpDatagramSize, sendTimeout, receiveTimeout,
                                                autoReconnecting, maxAutoReconnectingMillsecs, tcpNoDelay,
                                                tcpSendTimeoutSeconds, tcpConnectingTimeoutSeconds, tcpKeepAlive)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(RpcServiceConfig, FlushAuditDelaySeconds, FlushAuditsAtCount,
                                                CoroutineInterval, MaxRequestWaitingSecs, RpcMaxRetries,
                                                isGatewayRequest, udpRequestIntervalMS, udpWaitingWarningMS,
                                                udpTimeoutMS, udpContinousLoseTimeMs)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ServiceSettings, eventAnalyticsAppId, eventAnalyticsDevelopmentAppId,
                                                eventAnalyticsReceiver, gameAnalyticsAppId, attributionAppId,
                                                attributionDeveloperKey, pushAppId, inviteLinkTemplate,
                                                rewardedAdvertUnit, interstitialAdvertUnit, rewardedAdvertTestUnit,
                                                interstitialAdvertTestUnit, remoteLog, remoteLogStage, storePage,
                                                assetBundles, geolocation, geolocationBackup, supportAddress,
                                                privacyPage, termsPage, communityPage, followPage)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(DebugServers, local, development, stage)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(EnvBuildConfig, envName, devMode, netConfig, rpcServiceConfig,
                                                hostShortCuts, services, debugServers)
