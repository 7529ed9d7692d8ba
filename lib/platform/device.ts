import Constants from 'expo-constants';
import { Platform } from 'react-native';

/** What the server learns of the device that a report comes from. */
export const device = {
  app_version: Constants.expoConfig?.version ?? '',
  device_model: `${Platform.OS} device`,
  os_version: `${Platform.OS} ${Platform.Version}`,
};
