/**
 * Everything that moves under the fingers. Two parts that are fetched later and share a library have it fetched
 * at the start: those that need gestures and animation are reached through this one, by `later`.
 */

export { ZoomArea } from './media/ZoomArea';
export { MindmapSurface } from './mindmap/MindmapSurface';
export { SwipePages } from './study/SwipePages';
