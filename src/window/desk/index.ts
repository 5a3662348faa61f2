// The desk of the working window. Each room hangs itself in when it loads; the lower ones first.
import './frame'
import './sheets'
import './chapters'
import './writing'
import './blocks'
import './halves'
import './tree'
import './documents'
