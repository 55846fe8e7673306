/*
 * Lets the user choose a question set for each channel, separately for inbound and outbound calls.
 * The outer component keeps the subscription to the assignments and knows whether they are loaded.
 * The selects read sets and assignments through `useSmartAnswersSets` and write each choice on
 * their own. When loading fails or the network is gone, an error with a retry takes the place of
 * the rows.
 */
import { Fragment, useEffect, useId, useState } from 'react';
import { k, t } from '@/i18n';
import {
  assignSmartAnswersSet,
  type Channel,
  subscribeToSmartAnswersChannels,
  unassignSmartAnswersSet,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  useSmartAnswersSets,
} from '@/renderer/store';
import {
  ChannelIcon,
  Divider,
  Select,
  SettingsCard,
  useNetworkStatus,
  useOptimisticValue,
} from '@/renderer/ui';
import { LoadError } from '../shared/LoadError';
import styles from './SmartAnswersOverview.module.css';

/**
 * Stands for "no set" as a value of the select. It leads to an unassignment and is never passed on
 * as a set's id.
 */
const SMART_ANSWERS_DESELECT = 'DESELECT';

export function ChannelAssignments() {
  const dispatch = useAppDispatch();
  const { id: uid } = useCurrentUser();
  const { channels } = useAccountState();
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  // Offline, a listener answers with an empty list.
  const hasFailed = !useNetworkStatus().isNetworkOnline || state === 'failed';
  // A failure also ends the subscription, because `hasFailed` is a dependency. Retrying sets
  // 'loading', which clears it and subscribes anew. Offline, the error stays after a retry, and
  // the subscription starts when the network is back.
  useEffect(
    () => (hasFailed ? undefined : subscribeToSmartAnswersChannels(dispatch, uid, setState)),
    [dispatch, uid, hasFailed],
  );

  return (
    <SettingsCard
      title={t(k.aiFeatures_smartAnswers_settings_overview_channels_headline)}
      description={t(k.aiFeatures_smartAnswers_settings_overview_channels_description)}
    >
      {hasFailed ? (
        <LoadError onRetry={() => setState('loading')} />
      ) : (
        channels.map((channel) => (
          <Fragment key={channel.id}>
            <ChannelRow channel={channel} isLoaded={state === 'loaded'} />
            <Divider />
          </Fragment>
        ))
      )}
    </SettingsCard>
  );
}

type ChannelRowProps = { channel: Channel; isLoaded: boolean };

function ChannelRow(props: ChannelRowProps) {
  // Names the group after the channel, as the labels of the two selects tell just the direction.
  const nameId = useId();
  return (
    <fieldset aria-labelledby={nameId} className={styles.channel}>
      <div className={styles.channelName}>
        <ChannelIcon icon={props.channel.getIcon()} />
        <span id={nameId} className={styles.name}>
          {props.channel.getName()}
        </span>
      </div>
      <SetSelect {...props} direction="inbound" />
      <SetSelect {...props} direction="outbound" />
    </fieldset>
  );
}

function SetSelect({
  channel,
  isLoaded,
  direction,
}: ChannelRowProps & { direction: 'inbound' | 'outbound' }) {
  const { id: uid } = useCurrentUser();
  const { sets, channels } = useSmartAnswersSets();
  // The direction picks the field, so 'inbound' reads `inboundSetId`. A channel without an entry
  // and an entry without a set both end up as the deselect value, which keeps the select
  // controlled.
  const [setId, choose] = useOptimisticValue(
    channels.find(({ id }) => id === channel.id)?.[`${direction}SetId`] || SMART_ANSWERS_DESELECT,
    (chosen) =>
      chosen === SMART_ANSWERS_DESELECT
        ? unassignSmartAnswersSet(uid, channel.id, direction)
        : assignSmartAnswersSet(uid, chosen, channel.id, direction),
    { logMessage: 'Could not assign a smart answers set' },
  );
  // Disabled until the assignments are loaded, as the value would claim before then that no set is
  // assigned. The deselect value matches no set, so the trigger has no title in that case and is
  // left with its placeholder.
  return (
    <Select
      value={setId}
      onChange={(chosen) => chosen !== setId && choose(chosen)}
      disabled={!isLoaded || sets.length === 0}
    >
      <Select.Trigger
        label={t(k[`aiFeatures_smartAnswers_settings_overview_select_label_${direction}`])}
        placeholder={isLoaded ? t(k.aiFeatures_smartAnswers_settings_overview_select_placeholder) : undefined}
      >
        {sets.find(({ id }) => id === setId)?.title}
      </Select.Trigger>
      <Select.List>
        <Select.List.Item value={SMART_ANSWERS_DESELECT}>
          {t(k.aiFeatures_smartAnswers_settings_overview_select_deselect_option)}
        </Select.List.Item>
        {sets.map(({ id, title }) => (
          <Select.List.Item key={id} value={id}>
            {title}
          </Select.List.Item>
        ))}
      </Select.List>
    </Select>
  );
}
