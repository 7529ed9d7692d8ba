/** In pixels, by the ratio that the app names. */
export const PICTURE_SIZES = {
  '1:1': [1080, 1080],
  '16:9': [1280, 720],
  '9:16': [720, 1280],
  '4:3': [1200, 900],
} as const;

/** The ways to draw it. */
export const PICTURE_LOOKS = {
  bright: {
    name: '明亮图解',
    page: '#f6f8ff',
    ink: '#1f2937',
    boxes: ['#6f8dff', '#10b981', '#f59e0b', '#ec4899'],
  },
  board: {
    name: '黑板图解',
    page: '#1f3a34',
    ink: '#f3f4f6',
    boxes: ['#3f7a6c', '#7a6a3f', '#5f4b7a', '#7a4545'],
  },
};
