import introduction from '@/assets/videos/introduction.webm';

/** Not every browser has a licence for MP4. */
export const LOCAL_VIDEO_ASSETS = new Map([['qvlintro1', introduction]]);
