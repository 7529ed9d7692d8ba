import { storage } from './platform/storage';

const KEY = 'default_avatar_gender';

/** Which of the two shipped pictures stands for somebody without one of their own. The choice stays on the device. */
export type DefaultAvatarGender = 'female' | 'male';

export const getDefaultAvatarGender = (): Promise<DefaultAvatarGender> =>
  storage.getItem(KEY).then(
    (kept) => (kept === 'male' ? 'male' : 'female'),
    () => 'female',
  );
export const setDefaultAvatarGender = (gender: DefaultAvatarGender) => storage.setItem(KEY, gender);

export const getDefaultAvatarSource = (gender: DefaultAvatarGender) =>
  gender === 'male'
    ? require('@/assets/images/default-avatar-male.jpg')
    : require('@/assets/images/default_avatar.jpg');
