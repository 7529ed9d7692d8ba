import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const WHY = 'reading aloud';

/** A phone that locks itself falls silent. */
export const stayAwake = () => activateKeepAwakeAsync(WHY);
export const maySleep = () => deactivateKeepAwake(WHY);
