import { afterEach, expect, test } from '@jest/globals';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { DeviceEventEmitter, Modal, Platform, StyleSheet, TextInput } from 'react-native';
import { CenterCard, TextField, useLowerEdge } from '@/components/ui';
import { SmartKeyboardAvoidingView } from '@/components/ui/SmartKeyboardAvoidingView';
import { Zoom } from '@/components/ui/Zoom';

const KEYBOARD = Platform.select({ ios: 'keyboardWillShow', default: 'keyboardDidShow' });
const hide = () =>
  act(() => {
    for (const event of ['keyboardWillHide', 'keyboardDidHide']) DeviceEventEmitter.emit(event, {});
  });
afterEach(hide);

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

test('a page that ends at the keyboard leaves no strip between them', () => {
  const { result } = renderHook(useLowerEdge);
  const edge = Platform.select({ ios: 34, default: 48 });
  expect(result.current).toBe(edge);
  act(() => DeviceEventEmitter.emit(KEYBOARD, { endCoordinates: { screenY: 407, height: 260 } }));
  expect(result.current).toBe(0);
  hide();
  expect(result.current).toBe(edge);
});

test('the field of a dialog has the keyboard once the dialog can have it', async () => {
  render(
    <CenterCard visible title="昵称" onClose={() => {}}>
      <TextField autoFocus label="昵称" most={20} onChangeText={() => {}} />
    </CenterCard>,
  );
  const { props, instance } = screen.UNSAFE_getByType(TextInput);
  expect(props.autoFocus).toBe(Platform.OS === 'ios');
  if (Platform.OS === 'ios') return;
  expect(instance.focus).not.toHaveBeenCalled();
  screen.UNSAFE_getByType(Modal).props.onShow();
  await waitFor(() => expect(instance.focus).toHaveBeenCalledTimes(1));
});
