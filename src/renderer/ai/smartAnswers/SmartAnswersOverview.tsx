/*
 * Lists the question sets as links to their editor, offers to create another and places the
 * channel assignments below. Creating either opens the editor for a new set or, at the limit, the
 * booking page. The sets and their loading status come from the store, and just the upsell banner
 * is local state.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { retrySmartAnswersSets, showDialog, useAppDispatch, useSmartAnswersSets } from '@/renderer/store';
import {
  Badge,
  Button,
  ButtonSize,
  ButtonType,
  InlineBanner,
  NotificationTone,
  SettingsCard,
} from '@/renderer/ui';
import { openBookingPage } from '../quota/useAiQuota';
import { LoadError } from '../shared/LoadError';
import { useSettingsPath } from '../shared/useSettingsPath';
import { ChannelAssignments } from './ChannelAssignments';
import { formatQuestionCount, NEW_SET_ID, SET_LIMIT, setSubPath, useHasLimits } from './questionSets';
import styles from './SmartAnswersOverview.module.css';

/** The user's question sets, and which channel uses which. */
export function SmartAnswersOverview() {
  const dispatch = useAppDispatch();
  const { sets, setsStatus } = useSmartAnswersSets();
  const hasLimits = useHasLimits();
  // Built once with an empty id, to which each link appends its own. The hook couldn't be called
  // inside the loop over the sets.
  const setsPath = useSettingsPath(setSubPath(''));
  const [showsUpsell, setShowsUpsell] = useState(false);
  // Counts untitled sets too. With nothing but those, no list appears, yet the button already has
  // its small form.
  const hasSets = sets.length > 0;
  // A title of mere spaces counts as none. Such sets aren't listed but still count towards the
  // limit.
  const titledSets = sets.filter(({ title }) => title.trim());

  function createSet() {
    // Applies just to users with limits. Reaching the limit is enough, so the set that would
    // exceed it is never started.
    if (hasLimits && sets.length >= SET_LIMIT) {
      openBookingPage();
      // The booking page opens outside this view, so the banner explains here what happened. It
      // stays until the overview is left.
      setShowsUpsell(true);
    } else {
      // Adds no set to the list itself. The editor opens under the id for new sets, with the
      // wizard asked for in the parameters.
      dispatch(showDialog({ type: 'settings', subPath: setSubPath(NEW_SET_ID), params: { wizard: 'true' } }));
    }
  }

  // Stands after the hooks, which must run on each render. It replaces the whole overview, the
  // channel assignments included.
  if (setsStatus === 'failed') return <LoadError onRetry={() => dispatch(retrySmartAnswersSets())} />;
  return (
    <>
      {showsUpsell && (
        <InlineBanner
          tone={NotificationTone.INFO}
          message={t(k.aiFeatures_smartAnswers_settings_overview_banner_upsell)}
        />
      )}
      <SettingsCard
        title={t(k.aiFeatures_smartAnswers_settings_overview_question_headline)}
        description={t(k.aiFeatures_smartAnswers_settings_overview_question_description)}
        className={hasSets ? styles.sets : undefined}
      >
        {titledSets.length > 0 && (
          <ul>
            {titledSets.map(({ id, title, questions }) => (
              <li key={id}>
                <Link to={setsPath + id} className={styles.link}>
                  <span className={styles.name}>{title}</span>
                  <Badge label={formatQuestionCount(questions.length)} />
                  <Icons.NavigateNext size={16} />
                </Link>
              </li>
            ))}
          </ul>
        )}
        <Button
          buttonType={hasSets ? ButtonType.QUIET : ButtonType.PRIMARY}
          buttonSize={hasSets ? ButtonSize.MICRO : ButtonSize.SMALL}
          className={styles.create}
          disabled={setsStatus === 'loading'}
          onClick={createSet}
        >
          <Icons.Add size={16} />
          {t(
            hasSets
              ? k.aiFeatures_smartAnswers_settings_overview_question_create_set_button
              : k.aiFeatures_smartAnswers_settings_overview_question_create_set_button_empty_state,
          )}
        </Button>
      </SettingsCard>
      <ChannelAssignments />
    </>
  );
}
