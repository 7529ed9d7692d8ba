import { expect, test } from '@jest/globals';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, Platform, StyleSheet } from 'react-native';
import { SmartKeyboardAvoidingView } from '@/components/ui/SmartKeyboardAvoidingView';
import { Zoom } from '@/components/ui/Zoom';

const KEYBOARD = Platform.select({ ios: 'keyboardWillShow', default: 'keyboardDidShow' });

test.each([1, 1.08])('enlarged %s times, a page ends where the keyboard begins', async (scale) => {
  render(
    <Zoom scale={scale}>
      <SmartKeyboardAvoidingView testID="page" />
    </Zoom>,
  );
  const page = screen.getByTestId('page');
  const height = () => StyleSheet.flatten(page.props.style)?.height;
  const lieIn = (room: number) =>
    act(async () =>
      fireEvent(page, 'layout', { nativeEvent: { layout: { y: 0, height: room } }, persist() {} }),
    );
  await lieIn(667 / scale);
  await act(async () => DeviceEventEmitter.emit(KEYBOARD, { endCoordinates: { screenY: 407, height: 260 } }));
  await lieIn(Number(height()));
  expect(height()).toBeCloseTo(407 / scale);
});
