import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ApiError } from '@/lib/api/error';
import { isWithdrawn, type Load } from '@/lib/load';
import { openSignIn } from '@/lib/navigation';
import { Missing } from './Missing';
import { SlowNotice } from './SlowNotice';
import { Spinner } from './Spinner';
import { type EmptyProps, EmptyState, GuestLoginBanner, ThemedErrorBanner } from './states';

type Props<T> = {
  load: Load<T>;
  /** What to say of an empty list. */
  empty?: T extends readonly unknown[] ? string | EmptyProps : never;
  /** Drawn while the first answer is on its way. */
  waiting?: ReactNode;
  /** Says why nothing came, where the screen has its own way to. */
  failed?: (message: string) => ReactNode;
  /** It is all that its page shows: where it has gone, there is a way back in place of another try. */
  whole?: boolean;
  children: (data: T) => ReactNode;
};

/** Shows what a load brought, or that it is on its way, needs a signed-in learner, failed, has gone or brought nothing. */
export function Loaded<T>({
  load: { data, error, reload },
  empty,
  waiting,
  failed,
  whole,
  children,
}: Props<T>) {
  if (data !== undefined) {
    if (empty && Array.isArray(data) && data.length === 0)
      return <EmptyState {...(typeof empty === 'string' ? { title: empty } : empty)} />;
    return children(data);
  }
  if (error instanceof ApiError && error.status === 401)
    return <GuestLoginBanner onPress={openSignIn} style={styles.guest} />;
  if (whole && isWithdrawn(error))
    return <Missing title={error?.message || '内容不存在或已删除'} description="" />;
  if (error && failed) return failed(error.message || '加载失败，请稍后重试');
  if (error)
    return (
      <View style={styles.error}>
        <ThemedErrorBanner
          message={error.message || '加载失败'}
          // What has gone doesn't come back.
          onRetry={isWithdrawn(error) ? undefined : reload}
        />
      </View>
    );
  if (waiting)
    return (
      <>
        {waiting}
        <SlowNotice />
      </>
    );
  return (
    <View style={styles.waiting}>
      <Spinner size="large" />
      <SlowNotice />
    </View>
  );
}

const styles = StyleSheet.create({
  guest: { margin: 16 },
  error: { paddingTop: 16 },
  waiting: { flex: 1, minHeight: 142, alignItems: 'center', justifyContent: 'center', gap: 12 },
});
