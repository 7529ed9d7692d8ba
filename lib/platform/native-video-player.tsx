import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView } from 'expo-video';
import { StyleSheet } from 'react-native';

export type VideoPlayerProps = {
  /** An address, or a video that comes with the app. */
  videoSource: string | number;
  onFailed: () => void;
};

/** Plays from the start, for as long as it is shown. */
export default function NativeVideoPlayer({ videoSource, onFailed }: VideoPlayerProps) {
  const player = useVideoPlayer(videoSource, (made) => made.play());
  useEventListener(player, 'statusChange', ({ status }) => {
    if (status === 'error') onFailed();
  });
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
