/** Every area of requests and switches. A new one is a new file and a line here. */
import './switches/network'
import './mall/address'
import './mall/shell'
import './mall/signIn'
import './mall/agreements'
import './mall/mine'
import './portal/account'
import './switches/people'
