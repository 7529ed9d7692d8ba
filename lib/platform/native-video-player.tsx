import { useVideoPlayer, VideoView } from 'expo-video';
import { StyleSheet } from 'react-native';

/** An address, or a video that comes with the app. */
export type VideoPlayerProps = { videoSource: string | number };

/** Plays from the start, for as long as it is shown. */
export default function NativeVideoPlayer({ videoSource }: VideoPlayerProps) {
  const player = useVideoPlayer(videoSource, (made) => made.play());
  return (
    <VideoView
      player={player}
      nativeControls
      fullscreenOptions={{ enable: false }}
      contentFit="contain"
      style={StyleSheet.absoluteFill}
    />
  );
}
