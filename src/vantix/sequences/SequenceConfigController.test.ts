import { findUser } from '@demo/accounts/people'
import { expect, test } from 'vitest'
import { answerDialog, demo, startController } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { SequenceConfigController } from './SequenceConfigController'

test.each([
  ['Estate Manager', 900, undefined],
  ['Backend', 900, 900],
  ['Backend', 42, undefined],
])(
  'if a user with the designation %s changes the number 42 to %i, the request contains %s',
  async (designation_name, sequence, sent) => {
    Object.assign(findUser(demo.site.users, 'admin'), { designation_name })
    signInOnSite('admin')
    const config = await startController(new SequenceConfigController())
    const row = config.sequences.allRows[0]!
    void config.openEditDialog({ ...row, sequence: 42 })
    await answerDialog({ sequence, initial: 'GRN', size: 6 })

    const { body } = demo.getRequests('POST ppm/site/:site/sequenceconfiguration')[0]!
    expect(body).toEqual({ site_id: 12, type: row.type, initial: 'GRN', size: 6, sequence: sent })
    expect(config.sequences.allRows[0]).toMatchObject({ initial: 'GRN', size: 6 })
  },
)
