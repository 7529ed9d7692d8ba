import { StyleSheet, View } from 'react-native';
import { useIsLeaving } from '@/lib/turns';

/** Takes the second press on what is just leaving, which would hit whatever lies beneath. */
export const PressGuard = () =>
  useIsLeaving() ? <View onStartShouldSetResponder={() => true} style={StyleSheet.absoluteFill} /> : null;
