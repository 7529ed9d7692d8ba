import { type ReactNode, useContext, useEffect, useState } from 'react';
import { Modal, StyleSheet, Text, View } from 'react-native';
import { createStore, useStore } from '@/lib/store';
import { AppPreferencesContext } from '@/lib/theme/preferences';
import { usePalette } from '@/lib/theme/use-theme';
import { IconButton } from './IconButton';
import { SmartKeyboardAvoidingView } from './SmartKeyboardAvoidingView';
import { useSafeAreaInsets } from './safe-area';
import { Tap } from './Tap';
import { Zoom } from './Zoom';

type OverlayProps = {
  visible: boolean;
  onClose: () => void;
  animation?: 'slide' | 'fade';
  /** The colour that dims the screen beneath. */
  veil?: string;
  /** For what comes by itself: it waits until the learner has closed whatever lies over the screen. */
  patient?: boolean;
  children: ReactNode;
};

/** How many lie over the screen that came at the learner's wish. */
const wanted = createStore(0);
/** iOS shows nothing new while the last one is still on its way out. */
const LEAVING = 600;

/** Counts openings: what was chosen in one is gone in the next, also while the last is still on its way out. */
function useOpening(visible: boolean) {
  const [seen, see] = useState({ visible, opening: 0 });
  if (visible !== seen.visible) see({ visible, opening: seen.opening + Number(visible) });
  return seen.opening;
}

/** What lies over a screen, on a veil that closes it. Sheets, dialogs and panels stand on this. */
export function Overlay({
  visible,
  onClose,
  animation = 'fade',
  veil = 'rgba(0, 0, 0, 0.45)',
  patient = false,
  children,
}: OverlayProps) {
  const opening = useOpening(visible);
  const isHeldBack = useStore(wanted) > 0 && patient;
  useEffect(() => {
    if (!visible || patient) return;
    wanted.set(wanted.get() + 1);
    return () => {
      setTimeout(() => wanted.set(wanted.get() - 1), LEAVING);
    };
  }, [visible, patient]);
  // What stands outside the learner's preferences is drawn as the phone itself wants it.
  const fontScale = useContext(AppPreferencesContext)?.fontScale ?? 1;
  return (
    <Modal
      visible={visible && !isHeldBack}
      transparent
      statusBarTranslucent
      animationType={animation}
      onRequestClose={onClose}
    >
      <Zoom key={opening} scale={fontScale}>
        <SmartKeyboardAvoidingView style={styles.fill}>
          <Tap label="关闭" dim={1} onPress={onClose} style={[styles.veil, { backgroundColor: veil }]} />
          {children}
        </SmartKeyboardAvoidingView>
      </Zoom>
    </Modal>
  );
}

type CardProps = Omit<OverlayProps, 'animation'> & {
  title?: string;
  /** Names it where it shows no title. */
  label?: string;
  /** Its own colour, where it isn't the scheme's. */
  color?: string;
};
type SheetProps = CardProps & { foot?: ReactNode };

/** Comes up from the lower edge. Content that can outgrow it brings a scrolling view of its own. */
export function BottomSheet({ title, label = title, foot, color, children, ...overlay }: SheetProps) {
  const { cardBackground, text, border, mutedIcon } = usePalette();
  const { bottom } = useSafeAreaInsets();
  return (
    <Overlay {...overlay} animation="slide">
      <View
        role="dialog"
        aria-label={label}
        style={[styles.sheet, { backgroundColor: color ?? cardBackground, paddingBottom: bottom + 16 }]}
      >
        <View style={[styles.grip, { backgroundColor: border }]} />
        {title ? (
          <View style={styles.head}>
            <Text role="heading" numberOfLines={1} style={[styles.title, { color: text }]}>
              {title}
            </Text>
            <IconButton icon="close" label="关闭" color={mutedIcon} onPress={overlay.onClose} />
          </View>
        ) : null}
        <View style={styles.body}>{children}</View>
        {foot ? <View style={styles.foot}>{foot}</View> : null}
      </View>
    </Overlay>
  );
}

/** A card in the middle of the screen. */
export function CenterCard({ title, label = title, color, children, ...overlay }: CardProps) {
  const { cardBackground, text } = usePalette();
  return (
    <Overlay {...overlay}>
      <View style={styles.middle}>
        <View
          role="dialog"
          aria-label={label}
          style={[styles.card, { backgroundColor: color ?? cardBackground }]}
        >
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
  fill: { flex: 1, justifyContent: 'flex-end' },
  // A dialog that opens by itself puts the browser's focus here, whose ring would frame the whole window.
  veil: { ...StyleSheet.absoluteFill, outlineStyle: 'solid', outlineWidth: 0 },
  sheet: { maxHeight: '88%', borderTopLeftRadius: 20, borderTopRightRadius: 20, paddingTop: 8 },
  grip: { alignSelf: 'center', width: 36, height: 4, borderRadius: 2 },
  head: { flexDirection: 'row', alignItems: 'center', paddingLeft: 20, paddingRight: 8, paddingTop: 4 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  body: { flexShrink: 1 },
  foot: { paddingHorizontal: 20, paddingTop: 12 },
  middle: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 24,
    pointerEvents: 'box-none',
  },
  card: { width: '100%', maxWidth: 340, maxHeight: '86%', borderRadius: 18, padding: 20, gap: 12 },
  cardTitle: { fontSize: 17, fontWeight: '700', textAlign: 'center' },
});
