import { type ComponentProps, createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { Animated, Modal, Platform, StyleSheet, Text, View } from 'react-native';
import { useClosedByBack } from '@/lib/platform/way-back';
import { AppPreferencesContext } from '@/lib/theme/preferences';
import { usePalette } from '@/lib/theme/use-theme';
import { TurnsBeneath, useTurn } from '@/lib/turns';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';
import { Icon, type IconName } from './Icon';
import { IconButton } from './IconButton';
import { SmartKeyboardAvoidingView, useLowerEdge } from './SmartKeyboardAvoidingView';
import { Zoom } from './Zoom';

type OverlayProps = {
  visible: boolean;
  onClose: () => void;
  /** What it is, for those who don't see it. */
  label?: string;
  /** The colour that dims the screen beneath. */
  veil?: string;
  /** It was opened from another overlay, which stays open beneath it. */
  isAsked?: boolean;
  /** A press on the veil doesn't close it. */
  stays?: boolean;
  children: ReactNode;
};

/** Whether a field may take the focus. On Android the keyboard stays away from a field that takes it too early. */
export const StandsContext = createContext(true);
const STANDS_AT_ONCE = Platform.OS !== 'android';
/** How long Android takes, in milliseconds, to give the focus to a new window. */
const TURNING = 100;

/** Counts openings. As a `key` it makes each one start afresh, even while the last is still fading out. */
function useOpening(visible: boolean) {
  const [seen, see] = useState({ visible, opening: 0 });
  if (visible !== seen.visible) see({ visible, opening: seen.opening + Number(visible) });
  return seen.opening;
}

/**
 * What lies over a screen, on a veil that closes it. Sheets, dialogs and panels stand on this. It opens once the one
 * before it has gone.
 */
export function Overlay({
  visible,
  onClose,
  label,
  veil = 'rgba(0, 0, 0, 0.45)',
  isAsked,
  stays,
  children,
}: OverlayProps) {
  const { isOpen, beneath, hasGone } = useTurn(visible, isAsked);
  const opening = useOpening(isOpen);
  useClosedByBack(isOpen, onClose);
  const [standing, stand] = useState(0);
  // The second of two quick presses was meant for what opened this.
  const isNew = !useStayed(DOUBLE_PRESS, useOpening(visible));
  // Overlays outside the provider of the learner's preferences keep the phone's own size.
  const fontScale = useContext(AppPreferencesContext)?.fontScale ?? 1;
  return (
    <Modal
      visible={isOpen}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={['portrait', 'landscape']}
      animationType="fade"
      onRequestClose={onClose}
      onDismiss={hasGone}
      onShow={() => setTimeout(() => stand(opening), TURNING)}
    >
      <TurnsBeneath value={beneath}>
        <StandsContext value={STANDS_AT_ONCE || standing === opening}>
          <Zoom key={opening} scale={fontScale}>
            <SmartKeyboardAvoidingView style={styles.fill}>
              {/* Nothing that the keyboard reaches: a second Enter would close what the first one opened. */}
              <View
                aria-hidden
                onStartShouldSetResponder={always}
                onResponderRelease={stays ? undefined : onClose}
                style={[styles.veil, { backgroundColor: veil }]}
              />
              <View
                role="dialog"
                aria-label={label}
                tabIndex={-1}
                onAccessibilityEscape={onClose}
                style={styles.content}
              >
                {children}
              </View>
              {isOpen && !isNew ? null : <View style={styles.cover} />}
            </SmartKeyboardAvoidingView>
          </Zoom>
        </StandsContext>
      </TurnsBeneath>
    </Modal>
  );
}

const always = () => true;

type ArrivingProps = {
  from: number;
  /** From the left, in place of below. */
  sideways?: boolean;
  style?: ComponentProps<typeof Animated.View>['style'];
  children: ReactNode;
};

/** Comes the last bit of its way from below, or with a negative `from` from above. */
export function Arriving({ from, sideways, style, children }: ArrivingProps) {
  const [place] = useState(() => new Animated.Value(from));
  useEffect(() => {
    Animated.timing(place, { toValue: 0, duration: 180, useNativeDriver: true }).start();
  }, [place]);
  const way = sideways ? { translateX: place } : { translateY: place };
  return <Animated.View style={[style, { transform: [way] }]}>{children}</Animated.View>;
}

type CardProps = OverlayProps & {
  title?: string;
  /** Its own colour, where it isn't the scheme's. */
  color?: string;
};
type SheetProps = CardProps & {
  icon?: IconName;
  foot?: ReactNode;
  /** What its close button is called. */
  closeLabel?: string;
};

/** Comes up from the lower edge. Content that can outgrow it brings a scrolling view of its own. */
export function BottomSheet({
  title,
  label = title,
  icon,
  foot,
  closeLabel = '关闭',
  color,
  children,
  ...overlay
}: SheetProps) {
  const { cardBackground, text, border, mutedIcon, primary } = usePalette();
  const bottom = useLowerEdge();
  return (
    <Overlay {...overlay} label={label}>
      <Arriving
        from={60}
        style={[
          styles.sheet,
          { backgroundColor: color ?? cardBackground, borderColor: border, paddingBottom: bottom + 16 },
        ]}
      >
        <View style={[styles.grip, { backgroundColor: border }]} />
        {title ? (
          <View style={styles.head}>
            {icon ? <Icon name={icon} size={20} color={primary} /> : null}
            <Text role="heading" numberOfLines={1} style={[styles.title, { color: text }]}>
              {title}
            </Text>
            <IconButton icon="close" label={closeLabel} color={mutedIcon} onPress={overlay.onClose} />
          </View>
        ) : null}
        <View style={styles.body}>{children}</View>
        {foot ? <View style={styles.foot}>{foot}</View> : null}
      </Arriving>
    </Overlay>
  );
}

/** A card in the middle of the screen. */
export function CenterCard({ title, label = title, color, children, ...overlay }: CardProps) {
  const { cardBackground, border, text } = usePalette();
  return (
    <Overlay {...overlay} label={label}>
      <View style={styles.middle}>
        <View style={[styles.card, { backgroundColor: color ?? cardBackground, borderColor: border }]}>
          {title ? (
            <Text role="heading" style={[styles.cardTitle, { color: text }]}>
              {title}
            </Text>
          ) : null}
          {children}
        </View>
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  veil: StyleSheet.absoluteFill,
  // Browsers focus the dialog itself first, and would draw a ring around the whole window.
  content: { flex: 1, justifyContent: 'flex-end', pointerEvents: 'box-none', outlineWidth: 0 },
  // Takes the presses just after it has opened, and while it fades out.
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'auto' },
  sheet: {
    width: '100%',
    maxWidth: 560,
    maxHeight: '88%',
    alignSelf: 'center',
    borderWidth: 1,
    borderBottomWidth: 0,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    paddingTop: 8,
  },
  grip: { alignSelf: 'center', width: 36, height: 4, borderRadius: 2 },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 20,
    paddingRight: 8,
    paddingTop: 4,
  },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  body: { flexShrink: 1 },
  foot: { paddingHorizontal: 20, paddingTop: 12 },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 16,
    pointerEvents: 'box-none',
  },
  card: {
    width: '100%',
    maxWidth: 340,
    maxHeight: '86%',
    borderWidth: 1,
    borderRadius: 18,
    padding: 20,
    gap: 12,
  },
  cardTitle: { fontSize: 17, fontWeight: '700', textAlign: 'center' },
});
