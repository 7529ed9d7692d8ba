import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useStudyLook } from '@/lib/study/look';
import { minutesAndSeconds } from '@/lib/time';

/** How long the round has taken, by the clock. */
export function ElapsedTime({ since }: { since: number }) {
  const { iconColor } = useStudyLook();
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Text style={[styles.time, { color: iconColor }]}>
      用时: {minutesAndSeconds(Math.max(0, now - since) / 1000).join(':')}
    </Text>
  );
}

const styles = StyleSheet.create({ time: { fontSize: 12, fontVariant: ['tabular-nums'] } });
