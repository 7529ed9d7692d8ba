import type { VideoPlayerProps } from './native-video-player';

/** A browser plays by itself, and leaves the start to the learner where nothing was pressed before. */
export default function NativeVideoPlayer({ videoSource, onFailed }: VideoPlayerProps) {
  return (
    // biome-ignore lint/a11y/useMediaCaption: the videos come without captions.
    <video
      src={String(videoSource)}
      controls
      controlsList="nofullscreen"
      autoPlay
      onError={onFailed}
      playsInline
      style={{ position: 'absolute', width: '100%', height: '100%', objectFit: 'contain' }}
    />
  );
}
