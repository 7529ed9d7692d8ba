import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Tells by how much a mouse wheel or a trackpad enlarges what lies under the pointer. Phones have neither. */
export function useWheel(
  _area: RefObject<View | null>,
  _onWheel: (growth: number, x: number, y: number) => void,
) {}
