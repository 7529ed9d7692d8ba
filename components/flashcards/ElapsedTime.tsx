import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { type StudyClock, studyTime, timeTaken } from '@/lib/study/clock';
import { useStudyLook } from '@/lib/study/look';
import { minutesAndSeconds } from '@/lib/time';

/** How long the round has taken. */
export function ElapsedTime({ clock }: { clock: StudyClock }) {
  const { iconColor } = useStudyLook();
  const [now, setNow] = useState(studyTime);
  useEffect(() => {
    const timer = setInterval(() => setNow(studyTime()), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Text style={[styles.time, { color: iconColor }]}>
      用时: {minutesAndSeconds(timeTaken(clock, now) / 1000).join(':')}
    </Text>
  );
}

const styles = StyleSheet.create({ time: { fontSize: 12, fontVariant: ['tabular-nums'] } });
