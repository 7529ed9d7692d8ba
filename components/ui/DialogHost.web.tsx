import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { questions, type Waiting } from '@/lib/platform/questions';
import { useStore } from '@/lib/store';
import { AppPreferencesContext } from '@/lib/theme/preferences';
import { type Palette, usePalette } from '@/lib/theme/use-theme';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';
import { Tap } from './Tap';

export function DialogHost() {
  const [question] = useStore(questions);
  return (
    <>
      <SecondPress after={question?.number} />
      {question ? <Dialog key={question.number} {...question} /> : null}
    </>
  );
}

/** Lies for a moment over everything once a question is answered: a second press would hit what stands beneath. */
function SecondPress({ after }: { after: number | undefined }) {
  const cover = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { current } = cover;
    if (after === undefined) return;
    return () => {
      current?.showPopover?.();
      setTimeout(() => current?.hidePopover?.(), DOUBLE_PRESS);
    };
  }, [after]);
  return <div ref={cover} popover="manual" style={overAll} />;
}

const JUST_ASKED = 1000;

/** The browser's own dialog lies above every open Modal, keeps the focus and gives it back. */
function Dialog({ title, message, choices, answer }: Waiting) {
  const palette = usePalette();
  const zoom = useContext(AppPreferencesContext)?.fontScale;
  const dialog = useRef<HTMLDialogElement>(null);
  useEffect(() => dialog.current?.showModal(), []);
  const press = (value: unknown) => {
    dialog.current?.close();
    answer(value);
  };
  // The browser's way back leaves a question with its page. One that came a moment ago was asked on the way.
  const leave = useEffectEvent(() => press(null));
  useEffect(() => {
    const askedAt = Date.now();
    const leaveBehind = () => Date.now() - askedAt > JUST_ASKED && leave();
    window.addEventListener('popstate', leaveBehind);
    return () => window.removeEventListener('popstate', leaveBehind);
  }, []);
  const beside = choices.length === 2;
  // The second of two quick presses was meant for what asked.
  const isNew = !useStayed(DOUBLE_PRESS);
  return (
    <dialog
      ref={dialog}
      aria-label={title}
      style={{ ...plain, zoom }}
      onCancel={keepEscapeFromModals}
      onClose={() => answer(null)}
    >
      <View style={[styles.box, { backgroundColor: palette.cardBackground, borderColor: palette.border }]}>
        <View style={styles.words}>
          <Text style={[styles.title, { color: palette.text }]}>{title}</Text>
          {message ? <Text style={[styles.message, { color: palette.mutedIcon }]}>{message}</Text> : null}
        </View>
        <View style={beside && styles.beside}>
          {choices.map(({ label, value, destructive, cancel }, place) => (
            <Tap
              key={label}
              onPress={() => press(value)}
              style={[
                styles.choice,
                { borderColor: palette.border },
                beside && styles.half,
                beside && place > 0 && styles.second,
              ]}
            >
              <Text style={[styles.label, { color: colorOf({ destructive, cancel }, palette) }]}>
                {label}
              </Text>
            </Tap>
          ))}
        </View>
        {isNew ? <View style={StyleSheet.absoluteFill} /> : null}
      </View>
    </dialog>
  );
}

type Kind = { destructive?: boolean; cancel?: boolean };
const colorOf = ({ destructive, cancel }: Kind, { danger, mutedIcon, accentText }: Palette) =>
  destructive ? danger : cancel ? mutedIcon : accentText;

/** Escape closes this dialog when it goes down, and would close the Modal beneath when it comes up. */
function keepEscapeFromModals() {
  const stop = (event: Event) => event.stopImmediatePropagation();
  window.addEventListener('keyup', stop, { capture: true, once: true });
}

const overAll = { width: '100%', height: '100%', border: 'none', padding: 0, background: 'transparent' };
const plain = {
  width: 300,
  maxWidth: '88%',
  border: 'none',
  borderRadius: 16,
  padding: 0,
  overflow: 'hidden',
  background: 'transparent',
  // It lies above the page, and so doesn't turn with it.
  rotate: 'var(--turned)',
};
const styles = StyleSheet.create({
  box: { borderWidth: 1, borderRadius: 16 },
  words: { padding: 20, gap: 8 },
  title: { fontSize: 17, fontWeight: '600', textAlign: 'center' },
  message: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
  beside: { flexDirection: 'row' },
  choice: {
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  half: { flex: 1 },
  second: { borderLeftWidth: StyleSheet.hairlineWidth },
  label: { fontSize: 16, fontWeight: '500' },
});
