import introduction from '@/assets/videos/introduction.mp4';

/** Videos that come with the app, by the key that a lesson names them with. */
export const LOCAL_VIDEO_ASSETS = new Map([['qvlintro1', introduction]]);
