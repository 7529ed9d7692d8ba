/*
 * Lays out the log of one course task in up to four headed parts. getCourseTaskLogSections turns
 * the task into rows and diagnosis lines, and Section and Rows draw them. The input part is drawn
 * even without rows, while the other three are left out when they are empty. The one piece of
 * state is whether the process part is open.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import { getCourseTaskLogSections, type LogRow } from '@/lib/generation/course-log';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';

type Props = {
  /**
   * A new task object is read anew at each render, so the log follows the task as the parent
   * updates it.
   */
  task: GenerateTask;
  /** How the parts are headed here: what went in, what happens, what came out, what looks wrong. */
  headings: [input: string, process: string, output: string, diagnosis: string];
  /** Shows what happens only when it is asked for. */
  foldsProcess?: boolean;
};

/** How a course is made, from what the server notes of it. */
export function CourseTaskLog({ task, headings, foldsProcess }: Props) {
  // headings is matched to these four by position: input, process, output, diagnosis.
  const { input, process, output, diagnosis } = getCourseTaskLogSections(task);
  const { primary } = usePalette();
  const amber = useThemeColor({ light: '#B45309', dark: '#fbbf24' }, 'text');
  // foldsProcess sets just the first state; changing it later neither opens nor folds the part.
  // The state is kept here and not in Section, so it outlasts a time when process is empty and its
  // Section is gone.
  const [isOpen, setOpen] = useState(!foldsProcess);
  return (
    <View style={styles.log}>
      <Section heading={headings[0]} color={primary}>
        <Rows rows={input} />
      </Section>
      {process.length ? (
        <Section
          heading={headings[1]}
          color="#3B82F6"
          isOpen={isOpen}
          onPress={foldsProcess ? () => setOpen(!isOpen) : undefined}
        >
          <Rows rows={process} />
        </Section>
      ) : null}
      {output.length ? (
        <Section heading={headings[2]} color="#10B981">
          <Rows rows={output} />
        </Section>
      ) : null}
      {diagnosis.length ? (
        <Section heading={headings[3]} color={amber}>
          {diagnosis.map((line) => (
            <Text key={line} numberOfLines={3} style={[styles.value, { color: amber }]}>
              {line}
            </Text>
          ))}
        </Section>
      ) : null}
    </View>
  );
}

type SectionProps = {
  heading: string;
  color: string;
  /**
   * Left out, it counts as open, which is what the parts that can't be folded rely on.
   */
  isOpen?: boolean;
  /** Opens and folds it. */
  onPress?: () => void;
  children: ReactNode;
};

/**
 * The heading becomes a button with a chevron only where onPress is given. Folding takes the
 * children out of the tree instead of hiding them.
 */
function Section({ heading, color, isOpen = true, onPress, children }: SectionProps) {
  const words = <Text style={[styles.heading, { color }]}>{heading}</Text>;
  return (
    <View>
      {onPress ? (
        <Tap aria-expanded={isOpen} onPress={onPress} style={styles.fold}>
          {words}
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} color={color} />
        </Tap>
      ) : (
        words
      )}
      {isOpen ? children : null}
    </View>
  );
}

/**
 * Rows are keyed by label, so a label may stand only once within a part.
 */
const Rows = ({ rows }: { rows: LogRow[] }) =>
  rows.map(({ label, value }) => (
    <View key={label} style={styles.row}>
      <ThemedText type="hint" style={styles.label}>
        {label}
      </ThemedText>
      <ThemedText numberOfLines={2} style={styles.value}>
        {value}
      </ThemedText>
    </View>
  ));

/**
 * The fixed label width lines up the values of all parts in one column.
 */
const styles = StyleSheet.create({
  log: { gap: 8 },
  heading: { fontSize: 12, lineHeight: 20, fontWeight: '600' },
  fold: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  row: { flexDirection: 'row', gap: 8 },
  label: { width: 76, fontSize: 12, lineHeight: 19 },
  value: { flex: 1, fontSize: 12, lineHeight: 19 },
});
