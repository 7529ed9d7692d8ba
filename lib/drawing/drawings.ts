// All that needs the canvas is fetched as this one part: two parts that share it would pull it into the start.
export { createPainter } from '@/lib/mindmap/painter';
export { renderPosterImage } from '@/lib/share-poster/PosterElement';
