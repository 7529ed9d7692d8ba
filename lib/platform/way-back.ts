import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';

type Props = {
  /** A step within the screen, or to another than the one before; never back to that one. */
  onBack: () => void;
};

/** Makes the phone's back key and its swipe from the edge do what the screen's own back button does. */
export function WayBack({ onBack }: Props) {
  const navigation = useNavigation();
  usePreventRemove(true, ({ data: { action } }) => {
    if (action.type === 'GO_BACK' || action.type === 'POP') onBack();
    else navigation.dispatch(action);
  });
  return null;
}

/** A phone's back key closes what lies over a screen by itself. */
export const useClosedByBack = (_isOpen: boolean, _close: () => void) => {};

/** A phone's ways back go through the `onBack` of its screen. */
export const useHeldBack = (_isHeld: boolean, _onBack: () => void, _isInFront: () => boolean) => {};
