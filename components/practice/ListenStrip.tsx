/*
 * Draws the bar that controls reading a question aloud: its current state, a play or pause button,
 * replay and, where wanted, settings. It keeps no state of its own. The playback state picks a row
 * of icons and texts from a table, and presses go back to the practice object, whose next state
 * redraws the bar.
 */
import { StyleSheet, Text } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { ListenPlaybackState } from '@/lib/practice/read-aloud';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { PracticeCard } from './QuestionLook';

/**
 * `icon` and `state` describe what is happening now, while `button`, `title` and `label` describe
 * what a press will do. While playing, the bar therefore reads '朗读中' but its button says '暂停'.
 */
type Look = { icon: IconName; state: string; button: IconName; title: string; label: string };
/**
 * Typed as a Record over the playback states, so a state added there without a row here fails to
 * compile.
 */
const LOOKS: Record<ListenPlaybackState, Look> = {
  playing: { icon: 'volume-high', state: '朗读中', button: 'pause', title: '暂停', label: '暂停朗读' },
  paused: { icon: 'headset-outline', state: '已暂停', button: 'play', title: '继续', label: '播放朗读' },
  idle: {
    icon: 'headset-outline',
    state: '点播放收听本题',
    button: 'play',
    title: '播放',
    label: '播放朗读',
  },
};

/**
 * Without `onOpenSettings` the settings button is left out.
 */
type Props = { practice: QuestionPractice; onOpenSettings?: () => void };

export function ListenStrip({ practice, onOpenSettings }: Props) {
  const { textColor, iconColor, borderColor, themePrimary, accentText } = usePracticeLook();
  const { icon, state, button, title, label } = LOOKS[practice.listenPlaybackState];
  // The main button calls the same toggle in each state, so only its look changes and the decision
  // what to do stays with the practice object. Replay is offered in each state too.
  return (
    <PracticeCard style={styles.strip}>
      <Icon name={icon} size={18} color={themePrimary} />
      <Text numberOfLines={1} style={[styles.state, { color: textColor }]}>
        {state}
      </Text>
      <Tap
        label={label}
        onPress={practice.toggleListenPlayPause}
        style={[styles.button, { borderColor: themePrimary, backgroundColor: `${themePrimary}18` }]}
      >
        <Icon name={button} size={14} color={accentText} />
        <Text style={[styles.title, { color: accentText }]}>{title}</Text>
      </Tap>
      <Tap
        label="从头重播朗读"
        onPress={practice.replayListenPractice}
        style={[styles.button, { borderColor }]}
      >
        <Icon name="refresh" size={14} color={iconColor} />
        <Text style={[styles.title, { color: iconColor }]}>重播</Text>
      </Tap>
      {onOpenSettings ? (
        <Tap label="听题朗读设置" onPress={onOpenSettings}>
          <Icon name="settings-outline" size={18} color={iconColor} />
        </Tap>
      ) : null}
    </PracticeCard>
  );
}

/**
 * `state` takes the spare width and is held to one line, so a long text is cut short and the
 * buttons keep their size.
 */
const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 8 },
  state: { flex: 1, fontSize: 13 },
  button: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderWidth: 1,
    borderRadius: 16,
    paddingHorizontal: 10,
  },
  title: { fontSize: 13 },
});
