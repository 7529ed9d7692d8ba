/** A phone knows its own files by number, a browser by address. */
declare module '*.mp4' {
  const video: string | number;
  export default video;
}
declare module '*.webm' {
  const video: string | number;
  export default video;
}
