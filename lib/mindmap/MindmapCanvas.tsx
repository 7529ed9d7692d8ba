import { Canvas, Group, Picture, type SkPicture } from '@shopify/react-native-skia';
import { StyleSheet } from 'react-native';
import { type SharedValue, useDerivedValue } from 'react-native-reanimated';
import type { MindmapViewport } from './viewport';

type Props = { picture: SkPicture; viewport: SharedValue<MindmapViewport> };

/** Shows the part of a map that the learner has moved there. */
export function MindmapCanvas({ picture, viewport }: Props) {
  const place = useDerivedValue(() => {
    const { canvasW, canvasH, tx, ty, worldCx, worldCy, fitScale, userScale } = viewport.get();
    return [
      { translateX: canvasW / 2 + tx },
      { translateY: canvasH / 2 + ty },
      { scale: fitScale * userScale },
      { translateX: -worldCx },
      { translateY: -worldCy },
    ];
  });
  return (
    <Canvas style={StyleSheet.absoluteFill}>
      <Group transform={place}>
        <Picture picture={picture} />
      </Group>
    </Canvas>
  );
}
